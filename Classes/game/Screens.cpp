/*
 * Holds the table that ties the name of a screen to the function that makes it, with its page
 * type, its music and a flag where a row gives them. Two kinds of makers fill the second column:
 * make calls the page's own create, while ownedBy asks the control that keeps the window. Both
 * have the same signature, so code that opens a screen needs no knowledge of its class. allScreens
 * is the one way to the table from outside.
 */
#include "game/act/ActControl.h"
#include "game/act/ActLoginPanel.h"
#include "game/act/ActNewerPacksDialog.h"
#include "game/act/ActPanel.h"
#include "game/act/ActivationDialog.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/ConnectingNode.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/Screen.h"
#include "game/login/LogoScene.h"
#include "game/login/VideoLayer.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/AchievePanel.h"
#include "game/meta/DayTaskDialog.h"
#include "game/meta/NoticeDialog.h"
#include "game/meta/ShopDetailed.h"
#include "game/meta/ShopDialog.h"
#include "game/pvp/FailPromptDialog.h"
#include "game/pvp/PVPResult.h"
#include "game/pvp/PVPRoomBackDialog.h"
#include "game/pvp/PVPWatchDialog.h"
#include "game/ui/GamePage.h"
#include "game/ui/SelectLevelPage.h"
#include "game/ui/SelectWorldPage.h"
#include "game/ui/dialogs/About.h"
#include "game/ui/dialogs/BackPackDialog.h"
#include "game/ui/dialogs/ChattingDialog.h"
#include "game/ui/dialogs/ExpressionPanel.h"
#include "game/ui/dialogs/FailDialog.h"
#include "game/ui/dialogs/FriendDialog.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/ui/dialogs/InfoPanel.h"
#include "game/ui/dialogs/LevelDialog.h"
#include "game/ui/dialogs/PauseDialog.h"
#include "game/ui/dialogs/PowerDialog.h"
#include "game/ui/dialogs/ProDialog.h"
#include "game/ui/dialogs/PropNoSetDilog.h"
#include "game/ui/dialogs/PvpDialog.h"
#include "game/ui/dialogs/PvpInviteDialog.h"
#include "game/ui/dialogs/PvpRoom.h"
#include "game/ui/dialogs/RankingDialog.h"
#include "game/ui/dialogs/ResultDialog.h"
#include "game/ui/dialogs/SetDialog.h"
#include "game/ui/dialogs/SetHeadDialog.h"
#include "game/ui/dialogs/SetNameDialog.h"
#include "game/ui/dialogs/WinnerDialog.h"
#include "game/user/SyncPage.h"

namespace {

// Brings the create functions to one signature: each gives a pointer to its own class, and here it
// becomes a pointer to a node. The conversion needs the full class, so a new row also needs the
// header of its page.
template <class Page>
engine::Ptr<engine::Node> make() {
    return Page::create();
}

// Windows of controls, which may have made them already.
template <class Control, class Panel>
engine::Ptr<engine::Node> ask(Panel* (Control::*window)()) {
    // The control is fetched when the screen is asked for, not when the table is built. Control
    // and Panel are deduced from the member pointer: &ActControl::getActPanel gives ActControl and
    // ActPanel.
    return (Singleton<Control>::Get()->*window)();
}
// The member pointer is a template argument rather than a parameter, so each window gets a plain
// function without arguments that fits the same column as make. Going through the control matters:
// it keeps the pointer to its window and refreshes it when news arrives, which a window made past
// it would miss.
template <auto window>
engine::Ptr<engine::Node> ownedBy() {
    return ask(window);
}

// Fills the music column in rows that have no music of their own but set the flag after it, since
// values are given by position.
constexpr eMusicType sameMusic = eMusicType(0);

// A row may stop early, and the columns it leaves out take the defaults of Screen: "About.csb"
// gives just a name and a maker, "LogoPage.csb" adds a page type. Names and classes needn't match,
// as "GiftAwardNode.csb" is made by GiftAwardDialog, so neither can be derived from the other. The
// achievement and activity windows must keep ownedBy, because their controls hold on to them.
const Screen screens[] = {
    // The start
    {"LogoPage.csb", make<LogoScene>, PAGE_LOGO},
    {"VideoLayer", make<VideoLayer>, PAGE_VIDEO},

    // Full-screen pages
    {"SelectWorldPage.csb", make<SelectWorldPage>, PAGE_SELECT_WORLD, MUSIC_WORLD},
    {"SelectLevelPage.csb", make<SelectLevelPage>, PAGE_SELECT_LEVEL, MUSIC_LEVELS},
    {"GamePage.csb", make<GamePage>, PAGE_GAME},
    {"SyncPage.csb", make<SyncPage>, PAGE_SYNC},

    // Boxes of all kinds
    {"GenerlDialog.csb", make<GenerlDialog>, PAGE_GENERL},
    {"GenerlDialog2.csb", make<GeneralDialogOther>},
    {"ConnectingNode.csb", make<ConnectingNode>, PAGE_CONNECTING},

    // Around a level
    {"LevelDialog.csb", make<LevelDialog>, PAGE_LEVEL},
    {"PropNoSetDilog.csb", make<PropNoSetDilog>, PAGE_PROP_NO_SET},
    {"PauseDialog.csb", make<PauseDialog>, PAGE_PAUSE},
    {"ResultDialog.csb", make<ResultDialog>, PAGE_RESULT},
    {"FailDialog.csb", make<FailDialog>, PAGE_FAIL},
    {"GiftAwardNode.csb", make<GiftAwardDialog>, PAGE_GIFT_AWARD},
    {"ProDialog.csb", make<ProDialog>, PAGE_PROP},
    {"PowerDialog.csb", make<PowerDialog>, PAGE_POWER},

    // Around the player
    {"SetDialog.csb", make<SetDialog>, PAGE_SET},
    {"About.csb", make<About>},
    {"SetNameDialog.csb", make<SetNameDialog>, PAGE_SET_NAME},
    {"SetHeadDialog.csb", make<SetHeadDialog>, PAGE_SET_HEAD},
    {"backpackDialog.csb", make<BackPackDialog>, PAGE_BACKPACK},

    // Matches
    {"PVPDialog.csb", make<PvpDialog>, PAGE_PVP, MUSIC_PVP, true},
    {"PVPRoom.csb", make<PvpRoom>, PAGE_PVP_ROOM},
    {"PVPInvite.csb", make<PvpInviteDialog>},
    {"PVPResult.csb", make<PVPResult>, PAGE_PVP_RESULT},
    {"PVPWatchDialog.csb", make<PVPWatchDialog>, PAGE_PVP_WATCH},
    {"PVPRoomBackDialog.csb", make<PVPRoomBackDialog>, PAGE_PVP_ROOM_BACK},
    {"FailPrompt.csb", make<FailPromptDialog>, PAGE_FAIL_PROMPT},
    {"WinnerDialog.csb", make<WinnerDialog>, PAGE_WINNER},
    {"RankingDialog.csb", make<RankingDialog>, PAGE_RANKING, sameMusic, true},

    // Shop, rewards, news
    {"ShopDialog.csb", make<ShopDialog>, PAGE_SHOP, MUSIC_SHOP, true},
    {"ShopDetailed.csb", make<ShopDetailed>},
    {"AchieveNode.csb", ownedBy<&AchieveControl::getAchievePanel>, PAGE_ACHIEVE, sameMusic, true},
    {"ActNode.csb", ownedBy<&ActControl::getActPanel>, PAGE_ACT, sameMusic, true},
    {"ActLoginPanel.csb", ownedBy<&ActControl::getActLoginPanel>, PAGE_ACT_LOGIN, sameMusic, true},
    {"DayTaskNode.csb", make<DayTaskDialog>, PAGE_DAY_TASK, sameMusic, true},
    {"ActNewerPacksDialog.csb", make<ActNewerPacksDialog>, PAGE_NEWER_PACKS},
    {"ActivationDialog.csb", make<ActivationDialog>},
    {"NoticeDialog.csb", make<NoticeDialog>},

    // Other players
    {"ChattingDialog.csb", make<ChattingDialog>, PAGE_CHATTING, sameMusic, true},
    {"ExpressionPanel.csb", make<ExpressionPanel>},
    {"FriendPanel.csb", make<FriendDialog>, PAGE_FRIEND, sameMusic, true},
    {"InfoPanel.csb", make<InfoPanel>},
};

}  // namespace

// A view of the table, not a copy. The table lives as long as the program, so the view may be
// kept, and its length follows the number of rows by itself.
std::span<const Screen> allScreens() {
    return screens;
}
