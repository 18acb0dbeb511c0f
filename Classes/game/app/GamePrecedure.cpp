/*
 * Keeps the chosen map and the state of the battle, and drives the services in every frame. A
 * battle runs through a selection, preEnterGame(), enterGame() and preEndGame(). mEnterGame spans
 * the whole battle, while mGameIng is true only when it really moves, and update() asks it before
 * moving the battle. Dialogs and the tutorial pause through two separate flags, which meet in
 * setPauses().
 */
#include "game/app/GamePrecedure.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Scheduler.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/MessageManager.h"
#include "game/basic/SoundManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/GameScene.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/battle/BattleControl.h"
#include "game/battle/BuffManager.h"
#include "game/battle/MapHandler.h"
#include "game/battle/MoraleManager.h"
#include "game/guide/GuideManager.h"
#include "game/net/Session.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/ItemManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int updatePriority = -1;
// The highest id that nextLevel() may move on to.
constexpr int lastLevel = 2999;

}  // namespace

GamePrecedure::GamePrecedure() {
    init();
}

// Runs in the constructor and again from GameApp::launched(), so whatever is added here has to
// bear being done twice.
bool GamePrecedure::init() {
    engine::Scheduler::get().everyFrame(this, updatePriority);
    engine::SpriteFrames::get().addSheet("ui/uiAtlas2.plist");
    mCurMap = {1010, "map/map_0_3.tmx", 1, "ui/uiAtlas_Battle_bg_11.jpg", true};
    mIncheckPoint = false;
    return true;
}

void GamePrecedure::update(float seconds) {
    Singleton<SyncControl>::Get()->update();
    Singleton<Session>::Get()->update();
    countdowns().update();
    // A pause leaves out the battle alone; the other services go on, and the countdowns are halted
    // by setPauses().
    if (mGameIng) Singleton<BattleControl>::Get()->update(seconds);
    Singleton<MessageManager>::Get()->update();
    // Now that whoever has arrived is in his building.
    if (mEnterGame) Singleton<BattleControl>::Get()->getBattleView()->refreshSliderPercent();
    Singleton<UserObj>::Get()->update(seconds);
    Singleton<GuideManager>::Get()->update(seconds);
    Singleton<SoundManager>::Get()->update(seconds);
}

// The table names files without their endings: a mapName of "map/a" becomes "map/a.tmx". One id
// serves both the level and its map data.
void GamePrecedure::setCurMap(const CheckPoint& level) {
    mCurMap.checkPointId = level.id;
    mCurMap.mapFile = level.mapName + ".tmx";
    mCurMap.mapDataId = level.id;
    mCurMap.backgroundFile = level.background + ".jpg";
    mCurMap.canUpgrade = level.canUpgrade != 0;
}

bool GamePrecedure::selectLevel(int checkPointId) {
    const CheckPoint* level = Singleton<TableManager>::Get()->getCheckPointByID(checkPointId);
    if (!level) return false;
    setCurMap(*level);
    // mCurMap has changed by now, so it names the new level even when this fails. An unknown id
    // leaves it as it was.
    if (!engine::Files::exists(mCurMap.mapFile)) {
        engine::log("[error]Level %d: there is no map %s", checkPointId, mCurMap.mapFile.c_str());
        GenerlDialog::show("sorry", formatText("sorry no this file %s", mCurMap.mapFile), false);
        return false;
    }
    // enterGame() and preEndGame() ask this flag whether the battle is a level or a match.
    Singleton<BattleControl>::Get()->setIsPvp(false);
    return true;
}

bool GamePrecedure::selectPvpMap(int matchType, int mapNumber) {
    const CheckPoint* level = Singleton<TableManager>::Get()->getMapCPoint(matchType, mapNumber);
    if (!level) return false;
    setCurMap(*level);
    Singleton<BattleControl>::Get()->setIsPvp(true);
    return true;
}

bool GamePrecedure::nextLevel() {
    const int stars = Singleton<UserObj>::Get()->getCheckPointStar(mCurMap.checkPointId);
    const auto following = Singleton<TableManager>::Get()->getNextCheckPoints(mCurMap.checkPointId, stars);
    // Only ids divisible by 10 are taken: of 1021 and 1030 it is 1030. An id of 3000 lies above
    // lastLevel and ends the series.
    const auto next = std::find_if(following.begin(), following.end(), [](int id) { return id % 10 == 0; });
    return next != following.end() && *next <= lastLevel && selectLevel(*next);
}

bool GamePrecedure::preEnterGame() {
    // Must come before mEnterGame is set: setPauses() would otherwise turn mGameIng on before
    // enterGame() has loaded the map.
    endAllPauses();
    mEnterGame = true;
    return true;
}

void GamePrecedure::enterGame() {
    BattleControl& battle = *Singleton<BattleControl>::Get();
    Singleton<MoraleManager>::Get()->clearMorale();  // new buildings breed by their camp's buffs
    Singleton<BuffManager>::Get()->clearBuff();
    Singleton<MapHandler>::Get()->createMap(mCurMap.mapFile);
    battle.loadMapData(mCurMap.mapDataId);
    Singleton<PropsControl>::Get()->setPropUseCamp(battle.getOwnCamp());
    if (!battle.getIsPvp()) {
        Singleton<BalanceControl>::Get()->startCheckPoint(mCurMap.checkPointId);
        mIncheckPoint = true;
    }
    // Set at the end, when the map and its data are there for update() to work on.
    mGameIng = true;
}

void GamePrecedure::preEndGame() {
    const bool wasPvp = Singleton<BattleControl>::Get()->getIsPvp();  // cleanGame() forgets it
    endAllPauses();
    // Has to follow endAllPauses(), which turns mGameIng on again because mEnterGame still holds.
    mGameIng = false;
    countdowns().cleanData();
    Singleton<BattleControl>::Get()->cleanGame();
    Singleton<MapHandler>::Get()->cleanMapData();
    Singleton<BalanceControl>::Get()->clean();
    Singleton<PropsControl>::Get()->cleanCdTime();
    Singleton<UserObj>::Get()->setIsHost(false);
    if (!wasPvp) mIncheckPoint = false;
    // From here on hold() does nothing, so a dialog opened later cannot pause a battle that is
    // gone.
    mEnterGame = false;
}

void GamePrecedure::setGameIng(bool running) {
    BattleView* view = Singleton<BattleControl>::Get()->getBattleView();
    if (running) Singleton<ItemManager>::Get()->init(0);
    running ? view->onEnter() : view->onLeave();
    // The tutorial's flag is passed on unchanged: running = true during its pause leaves the
    // battle standing.
    setPauses(!running, mGuidePause);
}

void GamePrecedure::enableGameRunning(bool running) {
    setPauses(mDialogPause, !running);
}

void GamePrecedure::hold(const Window* dialog) {
    if (!mEnterGame) return;
    // A set, so a dialog that holds twice still lets go once. If A and B hold, the battle waits
    // until both have let go.
    mHolders.insert(dialog);
    setGameIng(false);
}

void GamePrecedure::holdLevel(const Window* dialog) {
    if (mIncheckPoint) hold(dialog);
}

void GamePrecedure::letGo(const Window* dialog) {
    // erase() answers 0 for a dialog that holds nothing, so closing it cannot end somebody else's
    // pause.
    if (mHolders.erase(dialog) && mHolders.empty()) setGameIng(true);
}

// Only the page stops. What floats over it moves on: the tutorial's hand, or a tip, which would stand still
// on a dialog's buttons. Each further pause, and the end of one of two, also stops what has started since.
// A dialog may close when its battle is already gone; the level map must not count as a battle then.
void GamePrecedure::setPauses(bool byDialog, bool byGuide) {
    const bool wasPaused = mDialogPause || mGuidePause, isPaused = byDialog || byGuide;
    mDialogPause = byDialog;
    mGuidePause = byGuide;
    mGameIng = mEnterGame && !isPaused;
    if (!isPaused) {
        // The list is emptied in the same step, so the next pause starts with none of these nodes.
        engine::Actions::get().resume(std::exchange(mStill, {}));
        return countdowns().resume();
    }
    const GameScene* const page = GameScene::CurGameScene;
    for (auto& node : engine::Actions::get().pauseAll(page ? page->getContent() : nullptr)) {
        // Added to the list, not put in its place: nodes stopped by an earlier pause must be
        // resumed too.
        mStill.push_back(std::move(node));
    }
    // Once for overlapping pauses, as a single resume() ends them.
    if (!wasPaused) countdowns().pause();
    Singleton<BattleControl>::Get()->stopFightSounds();
}

void GamePrecedure::endAllPauses() {
    // A dialog still open is forgotten, so its later letGo() cannot resume the next battle.
    mHolders.clear();
    setPauses(false, false);
}
