/*
 * Runs the hub page, from which the player reaches the other pages. init finds the widgets first,
 * because placing the entries, the animations and the gain receivers all work on them. Taps that
 * merely open a page are answered from a table, the rest by name, and none while the guide holds
 * its lock. Messages keep names, dots and entries current, while each show reads the name, the
 * invitation and two of the dots afresh. An invitation to a match is stored in FriendControl
 * between the question and the answer.
 */
#include "game/ui/SelectWorldPage.h"

#include "engine/core/Log.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Texture.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/act/ActControl.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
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
#include "game/basic/ui/Window.h"
#include "game/basic/ui/showDot.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/NoticeControl.h"
#include "game/net/NetManager.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/ChattingControl.h"
#include "game/social/FriendControl.h"
#include "game/table/TableManager.h"
#include "game/ui/ItemManager.h"
#include "game/ui/dialogs/InfoPanel.h"
#include "game/ui/dialogs/matchEnergy.h"
#include "game/user/UserObj.h"

namespace {

// MSG_CLOSE_PAGE isn't among them: onEnter registers it and onLeave removes it, so the page hears
// it only while it is entered.
constexpr eMessageType notices[] = {
    MSG_CHANNEL_LOGIN,      MSG_ACHIEVE_TIP, MSG_BTN_CONTROL,     MSG_CHANGE_NAME,
    MSG_CHANGE_PLAYER_ICON, MSG_FRIEND,      MSG_PVP_DILOG_CLOSE,
};

// Entries that do nothing but open a page.
struct Entry {
    // Compared with the name that onMenuItemAction receives, so it has to match the layout
    // exactly.
    const char* callback;
    ePageType page;
    bool endsGuide = false;  // a step of the tutorial may ask for it
};
constexpr Entry entries[] = {
    {"onBaoZiFight", PAGE_SELECT_LEVEL, true},
    {"onMorvant", PAGE_PVP, true},
    {"onShop", PAGE_SHOP},
    {"onGold", PAGE_SHOP},
    {"onSet", PAGE_SET},
    {"onAchieve", PAGE_ACHIEVE},
    {"onWinner", PAGE_WINNER},
    {"onRanking", PAGE_RANKING},
    {"onBag", PAGE_BACKPACK},
    {"onNewerGift", PAGE_NEWER_PACKS},
    {"onDaily", PAGE_DAY_TASK},
    {"onFriend", PAGE_FRIEND},
};

constexpr int textComingSoon = 402, textInvited = 1021, textNoInvitation = 1029, textNoEnergy = 3002;

PageFunction& navigator() {
    return *Singleton<PageFunction>::Get();
}

FriendControl& friendControl() {
    return *Singleton<FriendControl>::Get();
}

void endGuide(const char* note) {
    engine::log("[GUIDE]### %s", note);
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
}

// In the holder's middle, which is the place of a holder without a size.
engine::Skeleton* addFigure(engine::Node* holder, const std::string& name, int loop) {
    const auto figure = engine::Skeleton::create(name);
    figure->setPosition(holder->size().width / 2, holder->size().height / 2);
    figure->play("play", -1, loop);
    // From here the holder keeps the figure alive, which is why the bare pointer can be returned.
    holder->add(figure);
    return figure;
}

}  // namespace

SelectWorldPage::SelectWorldPage() {
    for (const eMessageType id : notices) Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
}

// ---- building the page

bool SelectWorldPage::init() {
    root = engine::loadLayout("ui/SelectWorldPage.csb");
    if (!GameScene::init() || !root) return false;
    setUIRoot(root);
    onLocateClickCallback(root);
    Singleton<NoticeControl>::Get()->showNoticeTip();
    add(root);

    // Must come before the four calls that follow: it fills the widgets they use and the slots
    // that arrangeEntries deals out.
    findWidgets();
    arrangeEntries();
    playAnimations();
    addGainReceivers();
    tables().loadShopTable();
    Window::Create("ShopDialog.csb");  // it credits payments, shown or not
    showHead(player().getPlayerIconID());
    return true;
}

// What the layout lacks is replaced by something that nobody sees.
void SelectWorldPage::findWidgets() {
    const auto take = [this]<class T>(engine::Ptr<T>& part, const char* name) {
        // A widget of the wrong type counts as lacking too. The substitute is never added to root,
        // but it spares the rest of the page any check for null.
        part = dynamic_cast<T*>(root->findName(name));
        if (!part) part = T::create();
    };
    take(shop, "PanelShop");
    take(winner, "PanelWinner");
    take(newerGift, "PanelNewerGift");
    take(power, "BtnPower");
    take(gift, "PanelGift");
    take(achievements, "BtnAchieve");
    take(daily, "BtnDaily");
    take(bag, "BtnBag");
    take(friends, "BtnFriend");
    take(invitation, "Image_PkIcon");
    take(head, "BtnHead");
    take(playerName, "TextName");

    // Taken while the entries still stand where the layout put them; arrangeEntries works from
    // these places and never from the current ones.
    slots = {shop->position(), winner->position(), newerGift->position(), power->position()};
    // Shown until a MSG_BTN_CONTROL for PAGE_POWER says otherwise.
    power->setVisible(true);
    head->setScale(0.8f);
    if (engine::Node* const menu = root->findName("BtnMenu")) menu->setX(menu->position().x + 8);
    if (engine::Node* const input = root->findName("mInputPanel")) input->setVisible(false);
}

// Diamonds that the player gains fly to their counter, props into the bag.
void SelectWorldPage::addGainReceivers() {
    // Without a diamond panel only this receiver is left out; the one for props is added all the
    // same.
    if (const MoneyBuyNode* const panel = navigator().getDiamondPanel()) {
        const engine::Ptr<engine::Node> counter = panel->childrenInOrder().front();
        navigator().getActionDiamondLayer()->addReceiver(
            RECEIVER_COUNT, engine::loadLayout("MoneyBuyNode.csb"), counter->position(), false, counter);
    }
    navigator().getActionPackageLayer()->addReceiver(
        RECEIVER_BOUNCE, engine::Sprite::create("ui/main/main_bag.png"), bag->position(), true, nullptr);
}

void SelectWorldPage::playAnimations() {
    engine::Node* const background = root->findName("NodeMainBgAni");
    engine::Node* const scenery = root->findName("NodeMainAni");
    // Without the background no figure plays at all, and without the scenery only the background
    // does, even where the buttons are there.
    if (!background) return;
    addFigure(background, "fla_zhujiemian_beijingb", -1);
    if (!scenery) return;
    addFigure(scenery, "fla_zhujiemian_beijing", -1);
    addFigure(scenery, "fla_zhujiemian_ADDITIVE", -1)->setBlend(engine::Blend::additive);
    addFigure(gift, "fla_ZhuJieMianAN_fuli", -1);
    addFigure(newerGift, "fla_ZhuJieMianAN_libao", 1);
    addFigure(winner, "fla_ZhuJieMianAN_wangzhe", 1);
    addFigure(shop, "fla_ZhuJieMianAN_shangcheng", 1);
}

// Without the newcomer's pack the others close the gap.
void SelectWorldPage::arrangeEntries() {
    // With the pack hidden, power moves to the first slot, shop to the second and winner to the
    // third; the pack gets the fourth, where nobody sees it. As the places come from slots, the
    // call can be repeated whenever the pack appears or goes.
    const auto order = newerGift->isVisible() ? std::array{shop, winner, newerGift, power}
                                              : std::array{power, shop, winner, newerGift};
    for (size_t i = 0; i < slots.size(); ++i) order[i]->setPosition(slots[i]);
}

void SelectWorldPage::showHead(int iconId) {
    head->setPictures(FriendSystem::GetPlayerIconNameFromId(iconId));
}

// ---- the course of the page

bool SelectWorldPage::loadAsync(const std::function<void()>& loaded) {
    ItemManager& items = *Singleton<ItemManager>::Get();
    // Both loads are started before the base class is given the callback.
    items.loadWalkCycles();
    items.loadExchangeBar();
    return GameScene::loadAsync(loaded);
}

void SelectWorldPage::onEnter() {
    GameScene::onEnter();
    // Registered before the notice is shown, so that a page closed right afterwards isn't missed.
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CLOSE_PAGE, this);
    // A notice goes first. The guide then hears of the hub when MSG_CLOSE_PAGE arrives.
    if (!Singleton<NoticeControl>::Get()->showNotice(false)) announceToGuide();
    navigator().setDiamondPanel(true, nullptr);
    for (const char* ofTheStart : {"uiAtlas_Logo.png", "uiAtlas_Login_bg01.png"}) {
        engine::Textures::get().remove(ofTheStart);
    }
}

void SelectWorldPage::onLeave() {
    GameScene::onLeave();
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_CLOSE_PAGE, this);
    player().saveToFile();
}

void SelectWorldPage::onShow() {
    Singleton<DayTaskControl>::Get()->checkShowTip();
    // Read again on every show, since name, invitations and rewards may have changed while another
    // page was open.
    resetUIShow();
    resetTipShow();
}

void SelectWorldPage::onClose() {
    Singleton<ActControl>::Get()->setisCanAutoShow(false);
}

void SelectWorldPage::resetUIShow() {
    playerName->setText(player().getPlayerName());
    invitation->setVisible(!friendControl().getPkList().empty());
    // Every show starts the pulse anew; without the stop a second one would run beside the first.
    invitation->stopActions();
    // One beat takes 0.4 seconds, down to 0.8 of the size and back. It runs even while the icon is
    // hidden, so showFriendNews only has to switch the visibility.
    invitation->run(
        engine::repeat(engine::sequence({engine::scaleTo(0.2f, 0.8f), engine::scaleTo(0.2f, 1)})));
    addChatButton();
}

void SelectWorldPage::resetTipShow() {
    // These two dots can be asked for at any time. Those of achievements, daily tasks and power
    // change only through MSG_ACHIEVE_TIP.
    playTipAction(winner, Singleton<WinnerControl>::Get()->getCanGet());
    playTipAction(gift, Singleton<ActControl>::Get()->checkCurrActCanGet());
}

// There is one for all pages.
void SelectWorldPage::addChatButton() {
    // Another page may have taken the button meanwhile, so it is fetched on each show and again
    // when the match dialog closes.
    if (engine::Node* const chat = Singleton<ChattingControl>::Get()->getChattingButton(false))
        root->add(chat);
}

void SelectWorldPage::announceToGuide() {
    const int level = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    Singleton<GuideManager>::Get()->registGuideMessage(level, 1, SITUATION_HUB, root, root);
}

// ---- buttons

void SelectWorldPage::onMenuItemAction(std::string name, engine::Widget*) {
    // The lock holds back every button here, and without a sound.
    if (Singleton<GuideManager>::Get()->getGuideLock()) {
        return engine::log("[trace]###SelectWorldPage::onMenuItemAction block");
    }
    engine::log("[trace]###SelectWorldPage::onMenuItemAction enter");
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);

    // No name in the table recurs in the conditions below, so a tap sets off one action at most. A
    // name known to neither only makes the click sound.
    for (const Entry& entry : entries) {
        if (name != entry.callback) continue;
        // The guide's message is withdrawn before the page changes, as it was registered with this
        // page's root.
        if (entry.endsGuide) endGuide("END to select World message");
        navigator().gotoFunction(entry.page);
    }
    if (name == "onTaoTieFeast") GenerlDialog::tell(text(textComingSoon));
    if (name == "onNotice") Singleton<NoticeControl>::Get()->showNotice(true);
    if (name == "onGift") {
        // The request goes out before the page that shows the activities is opened.
        Singleton<ActControl>::Get()->getActProxy()->sendGetActivityData();
        endGuide("End to Send Fuli message");
        navigator().gotoFunction(PAGE_ACT);
    }
    if (name == "onPower") Singleton<PowerGiftControl>::Get()->open();
    if (name == "onHead") openInfoPanel();
    if (name == "onPk") answerInvitation();
}

void SelectWorldPage::openInfoPanel() {
    // The cast gives null both when no window was created and when it is of another type; in
    // either case nothing opens.
    auto* const card = dynamic_cast<InfoPanel*>(Window::Create("InfoPanel.csb"));
    if (!card) return;
    card->init();
    card->setShow(true);
}

// ---- an invitation to a friend's room

void SelectWorldPage::answerInvitation() {
    // The list is looked at anew, because the icon may still show when the last invitation has
    // gone.
    const auto invitations = friendControl().getPkList();
    if (invitations.empty()) {
        // The page listens to MSG_FRIEND itself: showFriendNews answers this by hiding the icon.
        postMessage(MSG_FRIEND, NO_INVITATIONS);
        return GenerlDialog::tell(text(textNoInvitation));
    }
    // The last invitation in the list is the one offered. It has to be stored before the question,
    // since pkIconCallback gets only the widget and reads the host back from FriendControl.
    friendControl().setPkPlayerData(*invitations.back());
    GeneralDialogOther::offer(formatText(text(textInvited), invitations.back()->nickname),
                              [this](engine::Widget* sender) { pkIconCallback(sender); });
}

void SelectWorldPage::pkIconCallback(engine::Widget*) {
    // Without a connection the dialog stays open, so the player can try again.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GeneralDialogOther::hide();
    // Too little energy leaves the invitation unanswered: the player is asked about the shop and
    // no confirmation is sent.
    if (!hasEnergyForMatch()) {
        GeneralDialogOther::ask(text(textNoEnergy), [](engine::Widget*) {
            GeneralDialogOther::hide();
            navigator().gotoFunction(PAGE_SHOP);
        });
        return;
    }
    // Relies on answerInvitation having stored the host; its room and id go into the confirmation.
    const FriendSystem::PlayerData& host = *friendControl().getPkPlayerData();
    friendControl().getProxy()->sendPkConfirmRequest(true, host.roomId, host.uin);
}

// ---- news

void SelectWorldPage::onReceiveMassage(GameMessage* message) {
    // The first type that fits handles the message, and a message of an unknown type passes
    // without effect.
    if (const auto* login = dynamic_cast<MessageChannelLogin*>(message)) {
        // Only a login that succeeded, with Result 1, asks for the servers; other results are
        // ignored here.
        if (login->Result == 1) Singleton<LoginProxy>::Get()->sendGetServerRqst(false);
    } else if (dynamic_cast<MessageClosePage*>(message)) {
        // Makes up for the announcement that onEnter puts off while a notice shows.
        announceToGuide();
        engine::log("[GUIDE]### Star to Send select World message");
    } else if (dynamic_cast<MessagePvpDilogClose*>(message)) {
        addChatButton();
    } else if (const auto* rename = dynamic_cast<MessageChangeName*>(message)) {
        if (rename->Result == 1) playerName->setText(player().getPlayerName());
    } else if (const auto* icon = dynamic_cast<MessageChangePlayerIcon*>(message)) {
        showHead(icon->getIconId());
    } else if (const auto* tip = dynamic_cast<MessageAchieveTip*>(message)) {
        showTip(tip->getBtnType(), tip->getIsShow());
    } else if (const auto* entry = dynamic_cast<MessageBtnControl*>(message)) {
        showEntry(entry->getBtnType(), entry->getIsShow());
    } else if (const auto* news = dynamic_cast<MessageFriend*>(message)) {
        showFriendNews(news->getListId());
    }
}

// Two of the controllers know better than the message whether something waits.
void SelectWorldPage::showTip(int kind, bool show) {
    // Kinds without a case have no dot on this page and change nothing.
    switch (kind) {
        case PAGE_ACHIEVE:
            return playTipAction(achievements, show);
        case PAGE_WINNER:
            return playTipAction(winner, Singleton<WinnerControl>::Get()->getCanGet());
        case PAGE_ACT:
            return playTipAction(gift, Singleton<ActControl>::Get()->checkCurrActCanGet());
        case PAGE_DAY_TASK:
            return playTipAction(daily, show);
        case PAGE_POWER:
            return playTipAction(power, show);
        default:
            return;
    }
}

void SelectWorldPage::showEntry(int kind, bool show) {
    // Power is switched where it stands and leaves a gap when hidden; only the newcomer's pack
    // makes the entries move up.
    if (kind == PAGE_POWER) power->setVisible(show);
    if (kind != PAGE_NEWER_PACKS) return;
    newerGift->setVisible(show);
    arrangeEntries();
}

// An invitation is the bigger news: while it shows, applications have no dot.
void SelectWorldPage::showFriendNews(int list) {
    // Hiding the icon doesn't bring back a dot that was held back meanwhile; that takes another
    // APPLICATIONS message.
    if (list == NO_INVITATIONS) invitation->setVisible(false);
    if (list == INVITATIONS) invitation->setVisible(true);
    if (list == NO_APPLICATIONS) playTipAction(friends, false);
    if (list == APPLICATIONS) playTipAction(friends, !invitation->isVisible());
}

void SelectWorldPage::playTipAction(engine::Node* entry, bool show) {
    // The dot sits 15 short of the entry's full width and height: an entry of 100 by 80 has it at
    // 85, 65.
    showDot(*entry, show, {entry->size().width - 15, entry->size().height - 15});
}
