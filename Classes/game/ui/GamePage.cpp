/*
 * Runs the battle page from loading a level to opening its result. loadAsync() checks the power,
 * renews the parts that belong to a single battle and pays; loadOver() then shows the title and
 * clock and starts the countdown. From there control arrives by two ways: button names through
 * onMenuItemAction() and notices through onReceiveMassage(). The notice of the end leads to
 * endLevel(), which opens a page at once after a loss, but after a win leaves that to the
 * fireworks and openResult(). The flag resultPending ties those two together, and unload() and
 * resetGameUi() clear it so that nothing of an old battle opens a page.
 */
#include "game/ui/GamePage.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/balance/LevelFeatures.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PVPPrompt.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/ChattingControl.h"
#include "game/social/MsgPanel.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/HpSlider.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// The course of the page, its buttons and notices. What the head-up display shows is in GamePageHud.cpp.

namespace {

// The constructor registers the page for exactly these types, so a new branch in
// onReceiveMassage() also needs its type in this list.
constexpr eMessageType notices[] = {
    MSG_CHECK_POINT_END, MSG_STAR_STATU,    MSG_GUIDE_TIPS,  MSG_CHECK_POINT_START,
    MSG_RES_MODE_SCORE,  MSG_SIGNAL_CHANGE, MSG_MENU_BTN,    MSG_BATTLE_TIPS,
    MSG_BUILD_DESTROY,   MSG_GAME_START,    MSG_LITTLE_TIPS,
};

constexpr int tipsOrder = 20, chatOrder = 100;
constexpr int fireworksOrder = 10;  // above the open dialogs
constexpr float panelScale = 0.8f;
constexpr float quietVolume = 0.1f;
constexpr uint8_t titleOpacity = 225;
constexpr float titleSeconds = 10;

constexpr int textNoPower = 407, textLeaveMatch = 905;
constexpr int titleOfRule = 100;  // text of the first win rule - 1
// Both ends count as inside: abandonLevel() takes 1000 and 2999 as levels of the range, 999 and
// 3000 not. onEnter() uses the lower end alone, as the first map that may have hints.
constexpr int firstSideWorld = 1000, lastLevel = 2999;
constexpr int freezeProp = 7;

constexpr int guideOfStars = 1;

constexpr const char *pausePicture = "ui/battle/Battle_uiAtlas_Battle_button_click.png",
                     *surrenderPicture = "ui/Pause/Pause_baiqi.png",
                     *surrenderPressedPicture = "ui/Pause/Pause_baiqi_1.png",
                     *watchingPicture = "ui/Pause/Pause_fail.png";

GamePrecedure& game() {
    return *Singleton<GamePrecedure>::Get();
}

PropsControl& props() {
    return *Singleton<PropsControl>::Get();
}

void open(ePageType page) {
    Singleton<PageFunction>::Get()->gotoFunction(page);
}

// The level before which the player ran out of power counts as given up.
void abandonLevel(engine::Widget*) {
    // The level is ended as lost even though it was never entered. The page for choosing levels
    // follows for numbers from 1000 to 2999; with any other number just the box closes and the
    // player stays where he is.
    Singleton<BalanceControl>::Get()->doCheckPtEnd(false, true);
    const int level = game().getCurMapInfo()->checkPointId;
    if (level >= firstSideWorld && level <= lastLevel) open(PAGE_SELECT_LEVEL);
    GenerlDialog::hide();
}

// The change of pages closes every dialog, so the box waits until it is over.
void askForPower() {
    GenerlDialog::tell(text(textNoPower), abandonLevel);
}

// What the layout lacks is replaced by something that nobody sees.
template <class T>
void take(engine::Ptr<T>& widget, const engine::Node* root, const std::string& name) {
    // A widget of another class fails the cast and is replaced like a missing one. That is why the
    // rest of the page uses these members without a null check, while what it looks up by
    // findName() is tested each time.
    widget = dynamic_cast<T*>(root->findName(name));
    if (!widget) widget = T::create();
}

}  // namespace

// ---- building the page

GamePage::GamePage() {
    // Registration comes before init() has filled the widgets, and the handlers use them
    // unchecked, so no notice may be delivered in between.
    for (const eMessageType id : notices) Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
}

bool GamePage::init() {
    // The layout comes first because everything below searches it or hangs on it. Without it
    // init() fails, while a missing countdown is tolerated and tested for wherever it is used.
    root = engine::loadLayout("ui/GamePage.csb");
    if (!GameScene::init() || !root) return false;
    setUIRoot(root);
    onLocateClickCallback(root);
    add(root);
    findWidgets();
    createFireworks();
    handOverPropWidgets();
    countdown = GameReady::create();
    if (countdown) root->add(countdown);
    tipsNode = engine::Node::create();
    // The floating tips get a node of their own, so resetGameUi() can clear them in one go without
    // touching the layout.
    add(tipsNode, tipsOrder);
    return true;
}

void GamePage::findWidgets() {
    for (int i = 0; i < 4; ++i) {
        // The names in the layout count from 1, the arrays from 0: index 2 takes mPlayer3,
        // mSliderBtn_3 and mLabel75.
        const std::string number = std::to_string(i + 1), percent = std::to_string((i + 1) * 25);
        take(campPanels[i], root, "mPlayer" + number);
        campPanels[i]->setVisible(false);
        // The horizontal scale is multiplied, not replaced, so a panel mirrored in the layout
        // stays mirrored: -1 becomes -0.8.
        campPanels[i]->setScale(campPanels[i]->scaleX() * panelScale, panelScale);
        take(shareButtons[i], root, "mSliderBtn_" + number);
        // The tag carries the percentage itself, 25 to 100, and changeOutPercentBg() compares it
        // with the chosen share. Another tag here would break the highlighting.
        shareButtons[i]->setTag((i + 1) * 25);
        take(shareLabels[i], root, "mLabel" + percent);
    }
    take(battleHolder, root, "mBattle");
    take(barHolder, root, "mSlider");
    take(shareBackground, root, "SpriteSingle_0");
    take(starPanel, root, "mLevelNode");
    take(starBox, root, "mCheckBox");
    take(title, root, "mPassText");
    take(timeFrame, root, "Image_1");
    take(timeBar, root, "LoadingBar_1");
    take(timeText, root, "mLevelLabel3_0");
    take(pingText, root, "mSingleText");
    take(signal, root, "SpriteSingle");
    take(signalTip, root, "mSingle_Tip");
    take(pauseButton, root, "mPauseBtn");
    take(chatButton, root, "Button_Chat");
    if (engine::Node* test = root->findName("m_pvp_test")) test->setVisible(false);
}

void GamePage::createFireworks() {
    engine::Skeletons::get().add("fla_UIeffect2.png", "fla_UIeffect2.plist", "fla_UIeffect2.xml");
    fireworks = engine::Skeleton::create("fla_yanhua");
    fireworks->setBlend(engine::Blend::additive);
    // Either the "atk" event within the animation or its completion opens the result, whichever
    // comes first. The later one finds resultPending cleared and does nothing. The callbacks hold
    // a plain pointer to the page, so the skeleton must not play on after the page is gone.
    fireworks->onFrame([this](engine::Bone*, const std::string& event, int, int) {
        if (event == "atk") openResult();
    });
    fireworks->onMovement([this](engine::Skeleton*, engine::MovementEvent event, const std::string&) {
        if (event == engine::MovementEvent::complete) openResult();
    });
    const engine::Size screen = engine::Stage::get().windowSize();
    fireworks->setPosition(screen.width / 2, screen.height / 2);
    fireworks->setVisible(false);
    Node::addChild(fireworks, fireworksOrder, fireworks->tag());  // not into the content layer
}

void GamePage::handOverPropWidgets() {
    // The items and the cancel button are governed by PropsControl; the page only gives them their
    // places in the layout. A place without a holder or an item is left empty.
    for (const ePropPos place : {EPROP_POS_1, EPROP_POS_2, EPROP_POS_3}) {
        engine::Node* holder = root->findName("prop_item" + std::to_string(place));
        PropItem* item = props().getPropItem(place);
        if (holder && item) holder->add(engine::Ptr<engine::Node>(item));
    }
    props().setInfomTextHead(engine::find<engine::Text>(root, "mPropInformText1"));
    props().setInfomTextBottom(engine::find<engine::Text>(root, "mPropInformText2"));
    auto* cancel = engine::find<engine::Button>(root, "mCancelBtn");
    // Hidden from the start, and handed over even if the layout has none, in which case
    // PropsControl receives null.
    if (cancel) cancel->setVisible(false);
    props().setCancelBtn(cancel);
}

// ---- from battle to battle

bool GamePage::loadAsync(const std::function<void()>& loaded) {
    const int level = game().getCurMapInfo()->checkPointId;
    const CheckPoint* row = tables().getCheckPointByID(level);
    // A level without a row in the table is refused in the same way as one that costs too much,
    // which also makes row usable for the payment below. A cost of 5 passes with 5 power left and
    // is refused with 4.
    if (!row || row->powerCost > static_cast<unsigned>(player().getPvePower())) {
        engine::Stage::get().later(askForPower);
        return false;
    }
    // Up to here nothing has been changed or paid, so a refusal leaves the power, the search for a
    // match and the page as they were.
    if (!game().preEnterGame()) return false;
    Singleton<PvpControl>::Get()->endSearch();
    Singleton<PvpRoomControl>::Get()->setWantsRoom(false);
    if (loaded) loaded();
    resetGameUi();
    game().enterGame();
    resetStarStr();
    // Power is taken after the battle has been entered, so neither refusal above costs anything.
    // The cast stands before the minus to negate a signed number: a cost of 6 is passed as -6.
    player().addPvePower(-static_cast<int>(row->powerCost), false);
    // The number of the level serves as the number of its music, so the two have to be kept in
    // step.
    Singleton<SoundManager>::Get()->playMusicBg(static_cast<eMusicType>(level), 0);
    props().initPvpProp();
    props().updatePropItemShow();
    setOpacityAction(starBox, true);
    setOpacityAction(pauseButton, true);
    return true;
}

void GamePage::resetGameUi() {
    BattleView& view = *battle().getBattleView();
    const bool isMatch = battle().getIsPvp();

    // The holders are emptied before they are filled, otherwise the bar and the field of the last
    // battle would stay beneath the new ones. The time widgets, by contrast, belong to the page
    // and are lent to the view again for each battle.
    const auto forces = HpSlider::create();
    barHolder->removeAll();
    if (forces) barHolder->add(forces);
    view.setSlider(forces);
    battleHolder->removeAll();
    battleHolder->add(engine::Ptr<engine::Node>(&view));
    view.setTimeFont(timeText);
    view.setTimeSprite(timeBar);
    timeBar->setPercent(100);

    // Cleared before the animation is stopped, so a callback of the old fireworks finds nothing
    // pending and cannot open a result over the new battle.
    resultPending = false;
    fireworks->stopMovement();
    fireworks->setVisible(false);
    starPanel->setVisible(false);
    signalTip->setVisible(false);
    if (chatPanel) chatPanel->setVisible(false);
    pingText->setVisible(isMatch);
    signal->setVisible(isMatch);
    if (isMatch) {
        // The 1 reports a changed level, which makes showSignal() renew the picture too and not
        // just the ping.
        postMessage(MSG_SIGNAL_CHANGE, 1);
        for (const auto& panel : campPanels) panel->setVisible(false);  // until the first ping
    }
    resetPauseButton(isMatch);
    // Brings the buttons in line with the share the battle holds at this moment; loadOver() sets
    // it to 100 afterwards.
    changeOutPercentBg(battle().getOutputPercent());
    tipsNode->removeAll();
}

void GamePage::resetPauseButton(bool isMatch) {
    chatButton->setVisible(isMatch);
    if (isMatch) {
        // The button keeps its action and changes its look: onPause asks about leaving in a match
        // and opens the pause page in a level. Both pictures are set anew for each battle because
        // MSG_MENU_BTN may have replaced them.
        pauseButton->setPictures(surrenderPicture, surrenderPressedPicture);
        return;
    }
    pauseButton->setPictures(pausePicture, pausePicture);
    if (game().getCurMapInfo()->checkPointId < firstLevelWithChatButton) return;
    // A match uses the chat button of the layout, a level the one from ChattingControl, and that
    // only from a certain level on.
    engine::Node* chat = Singleton<ChattingControl>::Get()->getChattingButton(true);
    if (chat) root->add(engine::Ptr<engine::Node>(chat));
}

void GamePage::onEnter() {
    GameScene::onEnter();
    const int map = game().getCurMapInfo()->mapDataId;
    showSoldierControl(map >= firstLevelWithShares);
    // The hints are made anew on every entry, so those of an earlier visit go first, even if the
    // checks below then decide that this battle has none.
    if (tips) tips->removeFromParent();
    tips = nullptr;
    if (battle().getIsPvp() || map < firstSideWorld || map > lastLevelWithHints) return;
    tips = LittleTips::create(LittleTips::left, true);
    if (tips) add(tips);
}

void GamePage::onLeave() {
    if (tips) tips->removeFromParent();
    GameScene::onLeave();
}

void GamePage::loadOver() {
    showLevel();
    // Each battle starts by sending all soldiers, whatever share was chosen in the last one.
    chooseShare(100);
    if (countdown) countdown->onShow();
}

void GamePage::showLevel() {
    const CheckPoint* level = tables().getCheckPointByID(game().getCurMapInfo()->checkPointId);
    if (!level) return;
    // The text is found by number: a checkType of 1 reads text 101. Without such a text the title
    // is left as it is.
    const TextHelper* text = tables().getTextHelperByID(static_cast<int>(level->checkType) + titleOfRule);
    if (text) {
        title->setText(text->text);
        title->setVisible(true);
        // A fade left over from the last battle would go on lowering the opacity that is set next,
        // so it is stopped first.
        title->stopActions();
        title->setOpacity(titleOpacity);
        title->run(engine::fadeOut(titleSeconds));
    }
    const bool hasLimit = level->timeLimit != 0;
    // The elements of the list must share one type, hence the casts to Node. A time limit of 0
    // means no limit, and then all three parts of the clock are hidden.
    for (engine::Node* node : {timeFrame.get(), static_cast<engine::Node*>(timeBar.get()),
                               static_cast<engine::Node*>(timeText.get())}) {
        node->setVisible(hasLimit);
    }
    if (!hasLimit) return;
    const auto seconds = static_cast<float>(level->timeLimit);
    battle().getBattleView()->setTimeTotal(seconds);
    battle().getBattleView()->setTimeLeft(seconds);  // until the clock runs, not that of the last battle
}

void GamePage::unload() {
    // Fireworks may still be playing when the page is left; with the flag cleared their end opens
    // nothing. The countdown is stopped for a like reason, as its end would start a battle.
    resultPending = false;
    if (countdown) countdown->stop();
    game().preEndGame();
}

// ---- buttons

void GamePage::onMenuItemAction(std::string name, engine::Widget* sender) {
    using Action = void (*)(GamePage & page, engine::Widget * sender);
    // Built once and shared, so the actions capture nothing and receive the page as an argument;
    // only lambdas without a capture convert to the plain function pointer used here.
    static const std::map<std::string, Action> actions = {
        {"onMenu", [](GamePage&, engine::Widget*) { open(PAGE_SELECT_WORLD); }},
        {"onPercent100", [](GamePage& page, engine::Widget*) { page.chooseShare(100); }},
        {"onPercent75", [](GamePage& page, engine::Widget*) { page.chooseShare(75); }},
        {"onPercent50", [](GamePage& page, engine::Widget*) { page.chooseShare(50); }},
        {"onPercent25", [](GamePage& page, engine::Widget*) { page.chooseShare(25); }},
        {"onPause",
         [](GamePage& page, engine::Widget* sender) {
             // While a guide is running, the pause button does nothing but make its click.
             if (Singleton<GuideManager>::Get()->getIsRunning()) return;
             battle().getIsPvp() ? page.pauseMatch() : page.pauseLevel();
             page.setOpacityAction(sender, true);
         }},
        {"onShowText",
         [](GamePage& page, engine::Widget* sender) {
             page.toggleStarPanel();
             page.setOpacityAction(page.starPanel, true);
             page.setOpacityAction(sender, true);
         }},
        {"onAddProp", [](GamePage&, engine::Widget*) { props().setProp(freezeProp, false); }},
        {"onPropCancel", [](GamePage&, engine::Widget*) { props().propEvetCancel(); }},
        {"onChat", [](GamePage& page, engine::Widget*) { page.openChat(); }},
        {"onPvpText",
         [](GamePage&, engine::Widget*) {
             PvpControl& match = *Singleton<PvpControl>::Get();
             match.setLockText(!match.getLockText());
         }},
    };
    // With the guide lock set a press is dropped entirely, before the sound and before the chat is
    // closed.
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    // Any accepted button closes the chat. onChat relies on this coming first, since it shows the
    // panel again right after.
    if (chatPanel) chatPanel->setVisible(false);
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    const auto action = actions.find(name);
    // A name that is not in the table ends with the click sound; it is not passed on to GameScene.
    if (action != actions.end()) action->second(*this, sender);
}

void GamePage::pauseLevel() {
    // endLevel() clears this flag, so the pause page cannot be opened over the fireworks or the
    // result.
    if (game().getIncheckPoint()) open(PAGE_PAUSE);
}

void GamePage::pauseMatch() {
    player().saveToFile();
    // A player who is already out leaves without being asked. The progress has been saved in
    // either case.
    if (Singleton<PvpControl>::Get()->getIsDead()) return PVPPrompt::backToLobby();
    GenerlDialog::ask("", text(textLeaveMatch),
                      [this](engine::Widget* sender) { onCallBackshowShop(sender); });
}

void GamePage::onCallBackshowShop(engine::Widget*) {
    const PvpControl& match = *Singleton<PvpControl>::Get();
    const int own = static_cast<int>(player().getUin());
    // Judged when the answer is given, not when the question was put, because the match goes on
    // behind the box. Leaving a random match sets the count of wins to 0 unless the match is over
    // and this player is its winner; other modes leave the count alone.
    const bool hasWon = match.getIsEnd() && match.getWinUin() == own;  // while he was being asked
    if (match.getPVPMode() == randomMatch && !hasWon) Singleton<WinnerControl>::Get()->setWinnerCount(0);
    PVPPrompt::backToLobby();
    GenerlDialog::hide();
}

void GamePage::openChat() {
    // The panel is made at the first opening and kept; later calls just show it, and resetGameUi()
    // hides it between battles.
    if (!chatPanel) {
        chatPanel = MsgPanel::create(1);
        if (!chatPanel) return;
        add(chatPanel, chatOrder);
        battle().getBattleView()->setChatNode(chatPanel);
    }
    chatPanel->setVisible(true);
}

// ---- notices

void GamePage::onReceiveMassage(GameMessage* message) {
    // Notices that carry data are told apart by their class here, the plain ones by their type in
    // the switch below. Both parts run for each notice, and the switch reads the message
    // unchecked, so it must not be null.
    if (const auto* end = dynamic_cast<MessageCheckPointEnd*>(message)) {
        endLevel(end->Result != 0, end->Reason);
    } else if (const auto* star = dynamic_cast<MessageStarStatu*>(message)) {
        if (star->EndTag != BaseStar::undecided) changeStarStr(star->StarTag, false);
    } else if (const auto* tip = dynamic_cast<MessageGuideTips*>(message)) {
        if (tip->getFunctionID() == guideOfStars) toggleStarPanel();
    } else if (const auto* signalChange = dynamic_cast<MessageSignalChange*>(message)) {
        showSignal(signalChange->getLevelChanged() == 1);
    } else if (const auto* battleTip = dynamic_cast<MessageBattleTips*>(message)) {
        showBattleTip(battleTip->getBattleTipMsg(), {battleTip->getPositionX(), battleTip->getPositionY()});
    } else if (const auto* pause = dynamic_cast<LittleTipsMessage*>(message)) {
        if (tips) pause->getIsPause() ? tips->pause() : tips->resume();
    }

    switch (message->getMessageType()) {
        case MSG_CHECK_POINT_START:
            initResModeScoreUI();
            break;
        case MSG_RES_MODE_SCORE:
            updateResModeScore();
            break;
        case MSG_MENU_BTN:
            pauseButton->setPictures(watchingPicture, watchingPicture);
            break;
        case MSG_BUILD_DESTROY:
            guide(game().getCurMapInfo()->checkPointId, SITUATION_OWNER_CHANGED);
            break;
        case MSG_GAME_START:
            // The guide of the countdown is looked up by the map's number, while the other two
            // situations use the number of the level.
            guide(game().getCurMapInfo()->mapDataId, SITUATION_COUNTDOWN);
            break;
    }
}

void GamePage::guide(int gate, eGuideSituation situation) {
    Singleton<GuideManager>::Get()->registGuideMessage(gate, 1, situation, root, root);
}

void GamePage::endLevel(bool won, const std::string& reason) {
    game().setIncheckPoint(false);  // no pause from now on
    props().propEvetCancel();
    if (!won) {
        // A lost match returns before the pause, a lost level is paused before its page opens. The
        // reason "return" leads back to the choice of levels instead of the page for a failure.
        if (battle().getIsPvp()) return open(PAGE_PVP_RESULT);  // the others fight on
        battle().setCurPause(true);
        return open(reason == "return" ? PAGE_SELECT_LEVEL : PAGE_FAIL);
    }
    // Set before the fireworks start, since openResult() ignores every call without it. The battle
    // is not paused here; openResult() does that.
    resultPending = true;
    fireworks->setVisible(true);
    fireworks->playIndex(0, -1, 0);
    Singleton<SoundManager>::Get()->setBackgroundMusicVolume(quietVolume);
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_WIN, false);
}

void GamePage::openResult() {
    if (!resultPending) return;
    resultPending = false;
    open(battle().getIsPvp() ? PAGE_PVP_RESULT : PAGE_RESULT);
    battle().setCurPause(true);
}
