/*
 * Builds the level map page and handles what the player does on it. init loads the layout and
 * fills levels, which the later lookups of buttons and places depend on. Each show scrolls to the
 * level to play next and lets the bun jump there. A tap passes the guide lock and the checks in
 * chooseLevel before the bun sets off; opensDialog carries the wish to open the level across the
 * jump until onBunMovement sees it end. Messages update the power text and the buttons, and a
 * request to go to a level takes the same way as a tap.
 */
#include "game/ui/SelectLevelPage.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/ChannelApi.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/social/ChattingControl.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/ui/dialogs/LevelRestart.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

// The player's way over the map: buttons, notices, the bun. The land itself is in SelectLevelPageMap.cpp.

namespace {

constexpr int firstLevel = 1010, firstLevelOfWorld2 = 2010;
// The bun stands in front of the marker, and both in front of the lock.
constexpr int bunOrder = 20, markerOrder = 19, lockOrder = 18;
constexpr engine::Vec2 offMap = {-50, 0};
// At this much power nothing more is sold: with 949 the purchase goes ahead, with 950 it is
// refused.
constexpr int mostPowerToBuy = 950;
constexpr const char *powerBar = "mScroceBuy_0", *powerSign = "ui/general/general_Energy.png";

constexpr int textLocked = 403, textLockedWithStars = 404, textPower = 701, textFull = 881,
              textRecovers = 882, textBuyPower = 901, textAtLimit = 908, textPowerTitle = 910;

GamePrecedure& game() {
    return *Singleton<GamePrecedure>::Get();
}

GuideManager& guide() {
    return *Singleton<GuideManager>::Get();
}

PageFunction& navigator() {
    return *Singleton<PageFunction>::Get();
}

}  // namespace

// ---- building the page

SelectLevelPage::SelectLevelPage() {
    // Registered before init has built anything, so onReceiveMassage has to cope with a null
    // powerText and an empty levels.
    for (const eMessageType id : {MSG_POWER_CHANGED, MSG_REFRESH_STAR, MSG_ACHIEVE_GOTO}) {
        Singleton<MessageManager>::Get()->regisiterMessageHandler(id, this);
    }
}

bool SelectLevelPage::init() {
    root = engine::loadLayout("ui/SelectLevelPage.csb");
    if (!GameScene::init() || !root) return false;
    setUIRoot(root);
    onLocateClickCallback(root);
    add(root);
    // The steps below use map, so a layout without it ends here. initMapLevelInfo must fill levels
    // before refreshLevels walks through them.
    if (!findMap()) return false;
    createLayers();
    createMarkers();
    initMapLevelInfo();
    refreshLevels();
    createPowerBar();
    // One above the glow, which createLayers adds to root with order 0.
    if (engine::Node* back = root->findName("BtnBack")) back->setOrder(1);
    return true;
}

void SelectLevelPage::createMarkers() {
    bun = engine::Skeleton::create("fla_XuanGuanQ_baozi");
    bun->onMovement([this](engine::Skeleton*, engine::MovementEvent event, const std::string& movement) {
        onBunMovement(event, movement);
    });
    marker = engine::Skeleton::create("fla_dangqian");
    marker->play("play");
    // Both wait left of the land until initPanelMove finds a level to play next. If it finds none,
    // the marker stays out here and the bun comes only when a level is tapped.
    bun->setPosition(offMap);
    marker->setPosition(offMap);
    map->add(bun, bunOrder);
    map->add(marker, markerOrder);
}

// Power that is bought flies into a copy of the bar, which lies above all pages.
void SelectLevelPage::createPowerBar() {
    auto* const bar = engine::find<engine::Node>(root, powerBar);
    powerText = engine::find<engine::Text>(bar, "Text_1");
    powerTipText = engine::find<engine::Text>(engine::find<engine::Node>(bar, "Sprite_3"), "Text_2");
    // The page itself listens to MSG_POWER_CHANGED, and that is how powerText gets its first
    // number. The lookup above therefore has to come first.
    postMessage(MSG_POWER_CHANGED);
    postMessage(MSG_MONEY_CHANGE);

    const auto receiver = engine::loadLayout("MoneyBuyNode.csb");
    if (!bar || !receiver) return;
    if (auto* sign = engine::find<engine::Button>(receiver, "Button_3")) sign->setNormalPicture(powerSign);
    navigator().getActionPowerLayer()->addReceiver(RECEIVER_COUNT, receiver, bar->position(), false, bar);
}

// ---- from visit to visit

void SelectLevelPage::onEnter() {
    GameScene::onEnter();
    // chooseLevel withdraws this registration once a level has really been selected.
    guide().registGuideMessage(game().getCurMapInfo()->checkPointId, 1, SITUATION_LEVEL_MAP, root, root);
}

void SelectLevelPage::onLeave() {
    GameScene::onLeave();
    player().saveToFile();
}

void SelectLevelPage::onShow() {
    powerTip();
    engine::Node* const chat = Singleton<ChattingControl>::Get()->getChattingButton(false);
    if (chat) root->add(engine::Ptr<engine::Node>(chat));
    initPanelMove();
}

void SelectLevelPage::onClose() {
    GameScene::onClose();
    opensDialog = false;  // the bun may still land in this frame
}

// tipIsDue starts as true and is set again by goBack. So the tip shows on the first visit and
// after a return from the world page, but stays hidden when the player merely comes back from the
// shop.
void SelectLevelPage::powerTip() {
    engine::Node* const tip = powerTipText ? powerTipText->parent() : nullptr;
    if (!tip) return;
    // A fade from an earlier show may still be running and would otherwise go on under the new
    // one.
    tip->stopActions();
    tip->setVisible(tipIsDue);
    if (!std::exchange(tipIsDue, false)) return;
    const bool isFull = player().getPvePower() >= player().getPvePowerLimit();
    powerTipText->setText(text(isFull ? textFull : textRecovers));
    // The last fade left the tip at opacity 0; without this it would be visible but transparent.
    tip->setOpacity(255);
    tip->run(engine::sequence({engine::wait(3), engine::fadeOut(2)}));
}

// ---- buttons and notices

void SelectLevelPage::onMenuItemAction(std::string name, engine::Widget* sender) {
    if (guide().getGuideLock()) return;
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);
    if (name == "onLevel") {
        // Text that is no number becomes 0 here; chooseLevel drops ids that levels doesn't hold.
        chooseLevel(std::atoi(sender->property().c_str()));
    } else if (name == "onBack") {
        goBack();
    } else if (name == "onGold") {
        // The parts of the power bar are known by their parent and not by a callback name, so this
        // branch comes after the named ones.
        navigator().gotoFunction(PAGE_SHOP);
    } else if (sender->parent() && sender->parent()->name() == powerBar) {
        offerPower();
    }
}

void SelectLevelPage::onReceiveMassage(GameMessage* message) {
    if (dynamic_cast<MessagePowerChanged*>(message)) {
        if (powerText) powerText->setText(std::to_string(player().getPvePower()));
    } else if (dynamic_cast<MessageRefreshStar*>(message)) {
        refreshLevels();
    } else if (const auto* request = dynamic_cast<MessageAchieveGoto*>(message)) {
        const auto level = levels.find(request->getGotoLevel());
        // The level's own point stands in as the sender, so the request meets the guide lock, the
        // sound and the checks of a real tap. Ids without a place on this map are ignored.
        if (level != levels.end()) onMenuItemAction("onLevel", level->second.point);
    }
}

void SelectLevelPage::goBack() {
    // Posted only while 2010 itself is the highest open level, no longer when a later one is.
    if (player().getMaxOpenCheckPoint() == firstLevelOfWorld2) postMessage(MSG_OPEN_STAGE, 2);
    tipIsDue = true;
    navigator().setCurrentUIType(PAGE_SELECT_LEVEL);  // a lobby that was closed above it has named the hub
    navigator().gotoFunction(PAGE_SELECT_WORLD);
}

// ---- levels

void SelectLevelPage::chooseLevel(int level) {
    if (!levels.contains(level) || battle().getIsPvp()) return;  // a match begins in this frame
    // The order counts: up to here and through selectLevel a refusal leaves windows, guide and bun
    // as they were. Only a level that was really selected changes them.
    if (!LevelButton::isPlayable(level)) return tellWhyLocked(level);
    if (!game().selectLevel(level)) return;
    Window::setAllWindowHide();  // that of another level would now start this one
    guide().unRegistGuideMessage(false);
    baozhiJump(landingPlace(level), true);
    // On the marked level the bun takes the marker's place. Anywhere else the marker stays behind
    // to show where to go on.
    marker->setVisible(level != marked);
}

void SelectLevelPage::tellWhyLocked(int level) const {
    // The row is used unchecked: chooseLevel passes only ids found in levels, and initLevelInfo
    // enters none without a row.
    const CheckPoint* row = tables().getCheckPointByID(level);
    // With 30 stars against 27 needed this is 3, the number put into the text; 5 against 8 give -3
    // and the plain text.
    const int surplus = player().getTotalStars() - static_cast<int>(row->needStars);
    const bool lacksOnlyTheWin =
        !LevelButton::isMainLine(level) && surplus > 0 && player().getMaxOpenCheckPoint() > level;
    GenerlDialog::tell(lacksOnlyTheWin ? formatText(text(textLockedWithStars), surplus) : text(textLocked));
}

int SelectLevelPage::getNextCheckPt(int level) const {
    const auto following = tables().getNextCheckPoints(level, player().getTotalStars());
    // A follower that has already been won is LEVEL_PASSED and doesn't count, so -1 can also mean
    // that the way on was played before.
    const auto next = std::find_if(following.begin(), following.end(), [](int id) {
        return LevelButton::isMainLine(id) && player().getCheckPointState(id) == LEVEL_OPEN;
    });
    return next == following.end() ? -1 : *next;
}

// An update may bring levels that follow one won long ago.
void SelectLevelPage::refreshLevels() {
    // Opening comes in a pass of its own, so that no button is drawn before a later id has opened
    // its level. The second pass climbs by id, which leaves the lock over the highest open level
    // of the main line: with 1020 and 1030 open, over 1030.
    for (const auto& [id, level] : levels) {
        if (player().getCheckPointState(id) == LEVEL_PASSED) player().openLevelsAfter(id);
    }
    for (const auto& [id, level] : levels) RefreshBg(id);
}

// One lock for all: it springs open over the level of the main line that was opened last.
void SelectLevelPage::RefreshBg(int level) {
    const auto known = levels.find(level);
    if (known == levels.end()) return;
    known->second.button->refresh();
    // Passed levels and side levels get a fresh button but leave the lock where it is.
    if (!LevelButton::isMainLine(level) || player().getCheckPointState(level) != LEVEL_OPEN) return;
    if (!lock) {
        lock = engine::Skeleton::create("fla_guanqiasuo");
        map->add(lock, lockOrder);
    }
    lock->setPosition(placeOf(level));
    lock->play("play");
}

void SelectLevelPage::getGift(int level) {
    const CheckPoint* row = tables().getCheckPointByID(level);
    // Lives to the end of the method and so spans both changes to the player below.
    const UserObj::OneSave save(player());
    if (!row || !player().receveGift(static_cast<int>(row->giftId))) return;
    // Reached only when the gift was really handed over; a refusal leaves the level unmarked. The
    // mark has to be set before RefreshBg draws the button again.
    player().setReceiveAward(level);
    RefreshBg(level);
    GiftAwardDialog::showDialogByGiftId(static_cast<int>(row->giftId));
}

// ---- the bun

void SelectLevelPage::initPanelMove() {
    const int highest = player().getMaxOpenCheckPoint();
    // A player without any open level starts at 1010. Otherwise the follower of the highest level
    // is taken if it is open; failing that, the map just scrolls to the highest one and the bun
    // isn't sent.
    const int next = highest == 0 ? firstLevel : getNextCheckPt(highest);
    const int current = next > 0 ? next : highest;
    if (!levels.contains(current)) return;
    marked = current;
    scrollTo(current);
    if (next <= 0) return;
    const engine::Vec2 place = landingPlace(next);
    // Half of each height sets the marker on top of the point: 60 and 40 put its middle 50 above
    // the landing place.
    const float above = (levels[next].point->size().height + marker->size().height) / 2;
    marker->setPosition(place + engine::Vec2{0, above});
    marker->setVisible(false);
    baozhiJump(place, false);
}

// Each kind of button has its own height.
engine::Vec2 SelectLevelPage::landingPlace(int level) const {
    const engine::Vec2 place = placeOf(level);
    // On the main line every fifth level is taller: 1050 / 10 % 5 is 0 and lifts the bun by 20,
    // 1020 leaves 2 and lifts it by 5. Beside the main line, an id ending in 1 lifts it by 45, and
    // the others move it 20 to the left.
    if (LevelButton::isMainLine(level)) return place + engine::Vec2{0, level / 10 % 5 == 0 ? 20.0f : 5.0f};
    return place + (level % 10 == 1 ? engine::Vec2{0, 45} : engine::Vec2{-20, 0});
}

void SelectLevelPage::baozhiJump(engine::Vec2 place, bool openDialog) {
    // A new jump replaces the old one together with its wish: after two quick taps only the second
    // level opens. Without the two stops below, both motions would pull at the bun.
    opensDialog = openDialog;
    bun->stopActions();
    bun->stopMovement();
    // The dialog waits for the figure's movements and not for this motion, so other times here
    // would shift the landing against the animation.
    bun->run(engine::sequence({engine::wait(0.18f), engine::moveTo(0.4f, place)}));
    bun->play("jump_stand");
}

void SelectLevelPage::onBunMovement(engine::MovementEvent event, const std::string& movement) {
    if (event != engine::MovementEvent::complete) return;
    // jump_stand, jump_ing and jump_end follow one another through this callback, then the bun
    // stands. The end of any other movement is ignored.
    if (movement == "jump_stand") return bun->play("jump_ing");
    if (movement == "jump_ing") return bun->play("jump_end");
    if (movement != "jump_end") return;
    bun->play("stand");
    // The wish is cleared as it is read, so one jump opens the page at most once.
    if (std::exchange(opensDialog, false)) navigator().gotoFunction(PAGE_LEVEL);
}

// ---- power for diamonds

void SelectLevelPage::offerPower() {
    GenerlDialog::ask(text(textPowerTitle), text(textBuyPower),
                      [this](engine::Widget* sender) { onAddPowerCallBack(sender); });
}

void SelectLevelPage::onAddPowerCallBack(engine::Widget*) {
    if (player().getGoldCoin() < powerPrice) {
        navigator().gotoFunction(PAGE_SHOP);
        return GenerlDialog::hide();
    }
    if (player().getPvePower() >= mostPowerToBuy) {
        return GenerlDialog::tell(text(textPower) + text(textAtLimit));
    }
    GenerlDialog::hide();
    // Online the purchase is only requested here; the flight and the offline booking below are
    // skipped.
    if (Singleton<ChannelApi>::Get()->isOnlineSdk()) {
        return Singleton<PropsControl>::Get()->sendBuyPropRqst(powerItem, powerPrice, powerPrice);
    }
    const engine::Size window = engine::Stage::get().windowSize();
    // Has to come before buyPowerOffline, since it is given the power held before the purchase.
    navigator().getActionPowerLayer()->addItem(powerSign, {window.width / 2, window.height / 2}, powerPrice,
                                               player().getPvePower());
    buyPowerOffline("SelectLevelPage::onAddPowerCallBack");
    Singleton<SyncControl>::Get()->addSyncUseDiamondData(powerItem, powerPrice, powerPrice);
}
