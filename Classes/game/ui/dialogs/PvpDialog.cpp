/*
 * Runs the lobby for matches against other players. Widgets are looked up once in init(), and
 * onShow() brings each showing back to the idle look with fresh figures. Presses arrive by name in
 * onMenuItemAction(), changes from elsewhere as messages in onReceiveMassage(). A search goes from
 * searchMatch() through a timer to updateMacth(), which posts MSG_PVP_CLOSE; the handler of that
 * message puts the buttons back. The flags stopSent and showPowerTip and the number matchType
 * carry state between these steps.
 */
#include "game/ui/dialogs/PvpDialog.h"

#include <utility>

#include "engine/core/Random.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/meta/DayTaskControl.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/ChattingControl.h"
#include "game/ui/dialogs/matchEnergy.h"
#include "game/user/UserObj.h"

namespace {

// The constructor registers for these ids, so a new branch in onReceiveMassage() needs its id here
// as well. MSG_CHANGE_PLAYER_ICON has no case in the switch, as its message is caught by type
// before it.
constexpr eMessageType notices[] = {MSG_ENERGY_CHANGE, MSG_CHANGE_PLAYER_ICON, MSG_CHANGE_NAME, MSG_PVP_CLOSE,
                                    MSG_PVP_DILOG_CLOSE};
constexpr const char *searchTimer = "search", *connectionTimer = "connection";

// The range of random advice starts with the very text that updateMacth() shows, so moving
// textSearchGoesOn moves the advice too.
constexpr int textEnergyFull = 883, textEnergyRecovers = 884, textNoDiamonds = 904, textOffline = 1001,
              textOpenRoom = 1024, textSearchGoesOn = 1051, firstAdvice = textSearchGoesOn, lastAdvice = 1055;

constexpr float searchSeconds = 12;
constexpr int searching = -1, progressTag = 10;

PageFunction& navigator() {
    return *Singleton<PageFunction>::Get();
}

PvpControl& match() {
    return *Singleton<PvpControl>::Get();
}

bool hasDiamonds() {
    return player().getGoldCoin() >= roomPrice;
}

// Diamonds and energy are tested again at the moment of the answer, since both can change while
// the question is open. If either falls short the shop opens instead of goOn. The parameter is a
// plain function pointer, so only lambdas without captures fit.
void openShopOr(void (*goOn)()) {
    GeneralDialogOther::hide();
    if (hasDiamonds() && hasEnergyForMatch()) return goOn();
    navigator().gotoFunction(PAGE_SHOP);
}

}  // namespace

PvpDialog::PvpDialog() {
    for (const eMessageType id : notices) Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
}

// ---- building the lobby

bool PvpDialog::init() {
    engine::Node* const root = loadUI("ui/PVPDialog.csb");
    if (!root || !findWidgets(root)) return false;
    onLocateClickCallback(root);
    tipText->parent()->setVisible(false);
    addFigures();
    showHead(player().getPlayerIconID());
    return true;
}

bool PvpDialog::findWidgets(engine::Node* root) {
    engine::Node* const energy = engine::findBelow<engine::Node>(root, "ProjectNode_3");
    energyText = engine::find<engine::Text>(energy, "Text_1");
    tipText = engine::findBelow<engine::Text>(energy, "Text_2");
    randomButton = engine::findBelow<engine::Button>(root, "BtnRand");
    roomButton = engine::findBelow<engine::Button>(root, "BtnRoom");
    progress = engine::find<engine::Node>(randomButton, "Node_1");
    searchPanel = engine::findBelow<engine::Node>(root, "Panel_1");
    tierBadge = engine::findBelow<engine::Sprite>(root, "Sprite_35");
    titleBadge = engine::findBelow<engine::Sprite>(root, "Sprite_1");
    head = engine::findBelow<engine::Sprite>(root, "Player_Icon");
    adviceText = engine::findBelow<engine::Text>(root, "Text_Tips");
    placeText = engine::findBelow<engine::Text>(root, "Rank_Info_1");
    scoreText = engine::findBelow<engine::Text>(root, "Rank_Info_2");
    winRateText = engine::findBelow<engine::Text>(root, "Rank_Info_3");
    offlineNote = engine::findBelow<engine::Node>(root, "mOffline");
    // All of these are required: one name missing from the layout makes init() fail. That is why
    // the other methods use the pointers without testing them.
    return energyText && tipText && randomButton && roomButton && progress && searchPanel && tierBadge &&
           titleBadge && head && adviceText && placeText && scoreText && winRateText && offlineNote;
}

void PvpDialog::addFigures() {
    const auto decorate = [](engine::Button* button, const char* figure) {
        button->setGrowsWhenPressed(false);
        engine::Node* const holder = engine::find<engine::Node>(button, "NodeAni");
        // A button without this node just stays without its glow, which does not make init() fail.
        if (!holder) return;
        const auto glow = engine::Skeleton::create(figure);
        glow->setBlend(engine::Blend::additive);
        glow->play("play", -1, 1);
        holder->add(glow);
    };
    decorate(randomButton, "fla_pvppipei1_ADDITIVE");
    decorate(roomButton, "fla_pvppipei_ADDITIVE");
    randomButton->setOrder(2);  // during a search the panel covers all but this button
    searchPanel->setOrder(1);
}

void PvpDialog::showHead(int iconId) {
    head->setPicture(FriendSystem::GetPlayerIconNameFromId(iconId));
}

// ---- what it shows

void PvpDialog::onEnter() {
    Window::onEnter();
    Singleton<GuideManager>::Get()->registGuideMessage(0, 1, SITUATION_LOBBY, getUIRoot(), getUIRoot());
    // Its own handler answers this message by writing the energy number, so the text needs no
    // separate filling here.
    postMessage(MSG_ENERGY_CHANGE);
}

void PvpDialog::onShow() {
    powerTip();
    resetUI();
    updateRankingData();
    adviceText->setText(text(engine::Random::integer(firstAdvice, lastAdvice)));
    // The first check is made by hand, because the timer below would leave the old state on view
    // for a second.
    showConnection();
    schedule(connectionTimer, 1, [this](float) { showConnection(); });
    if (engine::Node* const chat = Singleton<ChattingControl>::Get()->getChattingButton(false)) {
        getUIRoot()->add(chat);
    }
}

void PvpDialog::onClose() {
    // Both flags belong to one search. If stopSent stayed set, the cancel button would be dead in
    // the next showing.
    match().setIsWaiing(false);
    stopSent = false;
}

void PvpDialog::powerTip() {
    engine::Node* const bubble = tipText->parent();
    bubble->setVisible(showPowerTip);
    // Reads the flag and clears it in one step, so the tip comes at the first showing and then
    // only after leave() has set the flag again. The bubble has been shown or hidden above by the
    // old value.
    if (!std::exchange(showPowerTip, false)) return;
    const bool isFull = player().getPvpPower() >= player().getPvpPowerLimit();
    tipText->setText(text(isFull ? textEnergyFull : textEnergyRecovers));
    // An earlier run may still be fading the bubble or have left it transparent. So the old
    // actions are stopped and full opacity is restored before the new run, which holds for 3
    // seconds and fades for 2.
    bubble->stopActions();
    bubble->setOpacity(255);
    bubble->run(engine::sequence({engine::wait(3), engine::fadeOut(2)}));
}

void PvpDialog::updateRankingData() {
    const int place = player().getRanking(), group = player().getRankGroup();
    titleBadge->setPicture(player().getPlayerTitle() == titleWinner ? "ui/general/PlayerTitle_1.png"
                                                                    : "ui/general/PlayerTitle_1_0.png");
    placeText->setText(FriendSystem::GetRankText(group, place));
    // A place of 0 or less counts as unranked and gets the neutral badge. With place 12 in group 3
    // the picture is ranking_3.png. The win rate below keeps two decimals, so 56.5 reads "56.50%".
    tierBadge->setPicture(place > 0 ? formatText("ui/general/ranking_%d.png", group)
                                    : "ui/general/ranking_Bg.png");
    scoreText->setText(std::to_string(player().getPvpScore()));
    winRateText->setText(formatText("%.2f%%", player().getWinRate()));
}

// The advice gives way to the word that there is nobody to play against.
void PvpDialog::showConnection() {
    const bool isOnline = Singleton<NetManager>::Get()->IsConnect();
    offlineNote->setVisible(!isOnline);
    adviceText->setVisible(isOnline);
    // The timer from onShow() repeats this method, so being offline means a new attempt about
    // every second while that timer runs.
    if (!isOnline) Singleton<LoginProxy>::Get()->tryAgain();
}

void PvpDialog::refreshBtn(int state) {
    // Any other state is ignored; the way back to the idle look is resetUI().
    if (state != searching) return;
    randomButton->setHighlighted(true);
    roomButton->setBright(false);
    progress->setVisible(true);
    searchPanel->setVisible(true);
    // The figure stays under progress when a search ends, since resetUI() only hides the parent.
    // The tag finds it again, so a second search does not add a second figure.
    if (progress->findTag(progressTag)) return;
    const auto figure = engine::Skeleton::create("fla_pvpjindutiao");
    figure->play("play", -1, 1);
    progress->add(figure, 1, progressTag);
}

void PvpDialog::resetUI() {
    randomButton->setHighlighted(false);
    randomButton->setBright(true);
    progress->setVisible(false);
    roomButton->setBright(true);
    searchPanel->setVisible(false);
}

void PvpDialog::onReceiveMassage(GameMessage* message) {
    // The icon id exists only in this message class, hence the cast. The other messages serve as
    // mere signals, and their values are read from the player.
    if (const auto* icon = dynamic_cast<MessageChangePlayerIcon*>(message))
        return showHead(icon->getIconId());
    switch (message->getMessageType()) {
        case MSG_ENERGY_CHANGE:
            return energyText->setText(std::to_string(player().getPvpPower()));
        case MSG_CHANGE_NAME:
            return updateRankingData();
        case MSG_PVP_CLOSE:
            // Ends a search on this side, whether the message came from updateMacth() or from
            // elsewhere. Clearing stopSent lets the next search be cancelled.
            resetUI();
            stopSent = false;
            return match().setIsWaiing(false);
        case MSG_PVP_DILOG_CLOSE:
            return setShow(false);
        default:
            return;
    }
}

// ---- buttons

void PvpDialog::onMenuItemAction(std::string name, engine::Widget* sender) {
    // While the guide holds the lock each press is dropped, even the one for going back.
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    if (name == "onCancelRand") {
        // The first press has already sent the stop. Later ones end here, before the sound, until
        // MSG_PVP_CLOSE or onClose() clears the flag.
        if (stopSent) return;
        cancelSearch();
    }
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    sounds.playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);
    if (name == "onBack" || name == "onRank") sounds.playMusicBg(MUSIC_WORLD);

    // The name must be tested first: canPlay() changes the guide and may open a message, which
    // must not happen for other buttons.
    if (name == "onRand" && canPlay()) searchMatch();
    if (name == "onRoom" && canPlay()) openRoom();
    if (name == "onBack") leave();
    // A press in the energy display is known by the name of the sender's parent, not by its own.
    // The sender can be null, so it is tested before its parent is asked for.
    if (sender && sender->parent() && sender->parent()->name() == "ProjectNode_3") offerEnergy();
    if (name == "onStore") navigator().gotoFunction(PAGE_SHOP);
    if (name == "onRank") {
        navigator().setCurrentUIType(PAGE_SELECT_WORLD);
        navigator().gotoFunction(PAGE_RANKING);
        setShow(false);
        postMessage(MSG_PVP_DILOG_CLOSE);
    }
}

// More than a question: it also ends the guide message and calls up the tips that tell the player
// why he can't go on. Login is checked before the connection, and the offline text appears only if
// the login check has passed.
bool PvpDialog::canPlay() {
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    navigator().showNoNetWorkTip(0);
    if (!Singleton<LoginProxy>::Get()->checkLogin(true)) return false;
    if (Singleton<NetManager>::Get()->IsConnect()) return true;
    GenerlDialog::show("", text(textOffline), false);
    return false;
}

void PvpDialog::searchMatch() {
    if (!hasEnergyForMatch()) return offerEnergy();
    refreshBtn(searching);
    Singleton<DayTaskControl>::Get()->setIsRand(true);
    // Kept in the member because cancelSearch() must send the same type that the search was
    // started with.
    matchType = 0;
    match().getPvPProxy()->sendMatchRqst(matchType);
    // Twelve seconds after the request updateMacth() takes the lobby out of its searching look.
    scheduleOnce(searchTimer, searchSeconds, [this](float seconds) { updateMacth(seconds); });
}

// Only sends the stop and sets the flags. The panel and the progress figure stay on view until
// MSG_PVP_CLOSE arrives and resetUI() runs.
void PvpDialog::cancelSearch() {
    stopSent = true;
    Singleton<DayTaskControl>::Get()->setIsRand(false);
    match().getPvPProxy()->sendStopMatch(matchType);
}

void PvpDialog::updateMacth(float) {
    if (match().getSearch() == MATCH_SEARCHED) adviceText->setText(text(textSearchGoesOn));
    // The lobby is reset through the message rather than by a direct call, so other handlers of
    // MSG_PVP_CLOSE hear of it too, and the waiting flag is cleared along with the buttons.
    postMessage(MSG_PVP_CLOSE);
}

void PvpDialog::openRoom() {
    if (!hasDiamonds()) {
        // The follow-up is empty on purpose: if diamonds and energy have both come in while the
        // question was open, the answer merely closes it. Otherwise it leads to the shop.
        return GeneralDialogOther::ask(text(textNoDiamonds), [](engine::Widget*) { openShopOr([] {}); });
    }
    if (!hasEnergyForMatch()) return offerEnergy();
    // Nothing is requested before the player agrees, and openShopOr() then repeats both checks
    // before the room is asked for.
    GeneralDialogOther::ask(text(textOpenRoom), [](engine::Widget*) {
        openShopOr([] { Singleton<PvpRoomControl>::Get()->sendCreateRoomRqst(); });
    });
}

void PvpDialog::leave() {
    // Going back is the one way out that brings the energy tip up again at the next showing.
    // Leaving for the ranking page does not set this.
    showPowerTip = true;
    setShow(false);
    navigator().enableOptionButton(true);
    navigator().setCurrentUIType(PAGE_SELECT_WORLD);
    postMessage(MSG_CLOSE_PAGE);
    postMessage(MSG_PVP_DILOG_CLOSE);
}

void PvpDialog::onClickBuyEngerCallBack(engine::Widget*) {
    buyEnergy();
}
