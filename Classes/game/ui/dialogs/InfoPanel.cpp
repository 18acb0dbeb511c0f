/*
 * Runs the card of one player, either the user's own or somebody else's. The first init() builds
 * the layout; after that, init() without arguments fills in the user's own data, and the other two
 * forms fill in the player they are given. Each way ends in show() for the texts and pictures,
 * then sets shownUin and the visible buttons. shownUin is the state that the rest relies on: the
 * apply and delete buttons act on it, and change messages refresh the card only while it is 0.
 */
#include "game/ui/dialogs/InfoPanel.h"

#include "ClientSvrMsg.pb.h"
#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/net/NetManager.h"
#include "game/social/FriendControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int textFriendsAlready = 8001, textRemove = 8003;

FriendControl& friends() {
    return *Singleton<FriendControl>::Get();
}

}  // namespace

InfoPanel::InfoPanel() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHANGE_PLAYER_ICON, this);
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHANGE_NAME, this);
}

bool InfoPanel::initUI() {
    engine::Node* const root = loadUI("ui/InfoPanel.csb");
    if (!root) return false;
    // The member's own pointer type decides which kind of widget is looked for, so changing a
    // field's type in the header changes the search too.
    const auto take = [root](auto*& part, const char* name) {
        part = engine::findBelow<std::remove_reference_t<decltype(*part)>>(root, name);
        return part != nullptr;
    };
    const bool isWhole = take(name, "Text_Name") && take(level, "Text_Lv") && take(id, "mIdLabel") &&
                         take(ranking, "Rank_Info_1") && take(score, "Rank_Info_2") &&
                         take(winRate, "Rank_Info_3") && take(head, "Player_Icon") &&
                         take(headBackground, "Player_Icon_Bg") && take(ownRow, "Node_3") &&
                         take(title, "Sprite_1") && take(applyButton, "BtnApply") &&
                         take(applySign, "Sprite_54") && take(deleteButton, "BtnDelete");
    // One missing part makes the whole card fail, because the other methods use these pointers
    // without testing them.
    if (!isWhole) return false;
    onLocateClickCallback(root);
    return true;
}

// ---- whose card it is

bool InfoPanel::init() {
    // Without a layout this call only builds it and fills in nothing; a second call is needed to
    // show the user's data.
    if (!getUIRoot()) return initUI();
    FriendSystem::PlayerData self;
    self.uin = static_cast<int32_t>(player().getUin());
    self.nickname = player().getPlayerName();
    self.icon = player().getPlayerIconID();
    self.group = player().getRankGroup();
    self.rank = player().getRanking();
    self.score = player().getPvpScore();
    self.winrate = player().getWinRate();
    self.title = player().getPlayerTitle();
    self.level = player().getAchieveLv();
    show(self);
    // Zero marks the card as the user's own, though the real id is still printed on it.
    shownUin = 0;
    showOwnParts(true);
    applyButton->setVisible(false);
    deleteButton->setVisible(false);
    return true;
}

void InfoPanel::init(const pelko::CSQueryPlayerInfoResp& reply) {
    init(FriendSystem::read(reply, reply.name()));
}

void InfoPanel::init(const FriendSystem::PlayerData& player, eInfoPanelType type) {
    show(player);
    shownUin = player.uin;
    showOwnParts(false);
    applyButton->setVisible(type != INFO_OF_FRIEND && !friends().isFriend(player.uin));
    // An earlier request may have greyed the button, and the card is reused for the next player.
    enableApply(true);
    deleteButton->setVisible(type == INFO_OF_FRIEND);
}

void InfoPanel::show(const FriendSystem::PlayerData& player) {
    // Ids are kept signed but printed unsigned: a stored -1 reads 4294967295.
    id->setText(std::to_string(static_cast<uint32_t>(player.uin)));
    name->setText(player.nickname);
    head->setPicture(FriendSystem::GetPlayerIconNameFromId(player.icon));
    title->setVisible(player.title == titleWinner);
    ranking->setText(FriendSystem::GetRankText(player.group, player.rank));
    score->setText(std::to_string(player.score));
    // The rate is printed as it is, not multiplied by 100: 56.5 gives 56.50%.
    winRate->setText(formatText("%.2f%%", player.winrate));
    level->setText(formatText("Lv.%d", player.level));
}

void InfoPanel::showOwnParts(bool own) {
    ownRow->setVisible(own);
    headBackground->setTouchable(own);
}

void InfoPanel::enableApply(bool enable) {
    applyButton->setTouchable(enable);
    applyButton->setBright(enable);
    applySign->setPicture(enable ? "ui/Friend/btn_b_1.png" : "ui/Friend/btn_g_1.png");
}

// ---- buttons

void InfoPanel::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onBack") return setShow(false);
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (name == "onHead") Singleton<PageFunction>::Get()->gotoFunction(PAGE_SET_HEAD);
    if (name == "onRename") {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SET_NAME);
        setShow(false);
    }
    if (name == "onApply") apply();
    if (name == "onDelete") {
        // The id is copied when the question is asked, so the answer concerns that player even if
        // shownUin changes meanwhile.
        GenerlDialog::ask(text(textRemove),
                          [this, uin = shownUin](engine::Widget*) { deleteFriendCallback(uin); });
    }
}

void InfoPanel::apply() {
    // Asked again here, since the two may have become friends after init() chose to show the
    // button.
    if (friends().isFriend(shownUin)) {
        return GenerlDialog::tell(text(textFriendsAlready));
    }
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    friends().getProxy()->sendAddFriendRequest(shownUin);
    // Greyed only once the request is handed over; a failed connection check returns earlier and
    // leaves the button usable for another try.
    enableApply(false);
    postMessage(MSG_FRIEND, REQUEST_SENT);
}

// The card may show somebody else by now.
void InfoPanel::deleteFriendCallback(int uin) {
    // Without a connection the question stays open and the friend is kept, so the player can
    // confirm again.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GenerlDialog::hide();
    friends().deleteFriendItem(uin);
    setShow(false);
}

// It is about the player himself: another one's card stays as it is.
void InfoPanel::onReceiveMassage(GameMessage*) {
    if (shownUin == 0) init();
}
