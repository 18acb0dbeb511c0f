/*
 * Runs a level from start to saved result. The start picks one of the prepared modes by the
 * level's type and, outside a match, builds the stars; each update then drives both. A mode that
 * has decided calls doCheckPtEnd, which lets the stars settle and posts the end message. This
 * class hears that message itself and saves a win. clean() has to come before the next level,
 * because a start is ignored while a mode is set.
 */
#include "game/balance/BalanceControl.h"

#include <cstdio>

#include "engine/core/Log.h"
#include "game/app/GamePrecedure.h"
#include "game/app/HelperFunc.h"
#include "game/app/Singleton.h"
#include "game/balance/ModeGuard.h"
#include "game/balance/ModeObjective.h"
#include "game/balance/ModeResoure.h"
#include "game/balance/ModeSurvival.h"
#include "game/balance/Stars.h"
#include "game/basic/MessageManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using engine::log;

namespace {

bool isPvp() {
    return Singleton<BattleControl>::Get()->getIsPvp();
}

}  // namespace

BalanceControl::BalanceControl() {
    modes[EBALANCE_TAG_Destory] = std::make_unique<ModeDestory>();
    modes[EBALANCE_TAG_Occupy] = std::make_unique<ModeOccupy>();
    modes[EBALANCE_TAG_Survival] = std::make_unique<ModeSurvival>();
    modes[EBALANCE_TAG_Resoure] = std::make_unique<ModeResoure>();
    modes[EBALANCE_TAG_Guard] = std::make_unique<ModeGuard>();
    // Registered once here, not per level, so it hears the end of each level.
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHECK_POINT_END, this);
}

void BalanceControl::startCheckPoint(int checkPointId) {
    if (mCurMode) return;  // later pings of a match
    startTime = TimeCalculator::getCurrentTime();
    // Without a table row no mode is set, so updates do nothing for the mode and a later start is
    // tried afresh.
    const CheckPoint* level = Singleton<TableManager>::Get()->getCheckPointByID(checkPointId);
    if (!level) {
        engine::reportFault("[fault]BalanceControl::startCheckPoint table data error!");
        return;
    }
    const int type = static_cast<int>(level->checkType);
    const auto mode = modes.find(eBalanceTag(type));
    if (mode != modes.end()) {
        mCurMode = mode->second.get();
        mCurMode->start(checkPointId);
        log("[trace]BalanceControl::startCheckPoint new checkpoint:%d checkType:%d!", checkPointId, type);
    } else {
        log("[error]BalanceControl::startCheckPoint ERROR checkType:%d!", type);
    }
    // A match has no stars; those left from a level or its dialog must not be counted.
    if (isPvp()) {
        stars.clear();
    } else {
        initCheckPtStarList(checkPointId);
    }
    postMessage(MSG_CHECK_POINT_START, checkPointId);
}

void BalanceControl::initCheckPtStarList(int checkPointId) {
    stars.clear();
    const CheckPoint* level = Singleton<TableManager>::Get()->getCheckPointByID(checkPointId);
    if (!level) {
        engine::reportFault("[fault]BalanceControl::initCheckPtStarList table data error!");
        return;
    }
    for (std::string condition : {level->star1, level->star2, level->star3}) {
        // A condition is a tag followed by its parameters, separated by "#": "1#120" becomes "1",
        // tab, "120". The tag is read here and the stream goes on to createStar, which reads 120
        // from where this stopped.
        std::stringstream text(HelperFunc::replaceAllCharacters(condition, "#", "\t"));
        int tag = 0;
        text >> tag;
        // The first condition with a tag wins, as the map has one place per kind.
        if (stars.contains(tag)) continue;
        if (auto star = createStar(tag, text)) {
            // A "0" gives tag 0, for which createStar returns null: an empty place, so it isn't
            // worth a warning.
            stars[tag] = std::move(star);
        } else if (condition != "0") {
            log("[warn]CheckPoint.csv, level %d: there is no star %d", checkPointId, tag);
        }
    }
}

void BalanceControl::update() {
    if (mCurMode) mCurMode->update();
    if (isPvp()) return;
    for (const auto& [tag, star] : stars) star->update();
}

void BalanceControl::doCheckPtEnd(bool won, bool quit) {
    log("[trace] BalanceControl::doCheckPtEnd success:%d!", won);
    success = won;
    if (!isPvp()) {
        if (won) {
            postMessage(MSG_CHECK_STAR, 1);  // before the end: the stars settle first
        } else {
            // A defeat fails even the stars that were achieved during the battle.
            for (const auto& [tag, star] : stars) star->setEndTag(BaseStar::failed);
        }
    }
    if (!mCurMode) return;
    // A mode that decided by itself has done this already, and repeating it changes nothing. The
    // level's index survives it and is read below.
    mCurMode->clearData();  // who has left can no longer win
    const char* const reason = won ? "" : quit ? "return" : "Unknown";
    postMessage(MSG_CHECK_POINT_END, mCurMode->getCheckPointIndex(), won, reason);
}

void BalanceControl::onReceiveMassage(GameMessage* message) {
    if (message->getMessageType() != MSG_CHECK_POINT_END || isPvp()) return;
    // The flag comes from doCheckPtEnd, which sets it before it posts the end.
    if (success) doSaveStars();
    postMessage(MSG_REFRESH_STAR);
}

void BalanceControl::doSaveStars() {
    UserObj& user = *Singleton<UserObj>::Get();
    // Whole seconds, rounded down: 95,500 milliseconds give 95.
    const int seconds = static_cast<int>(TimeCalculator::getCurrentTime() - startTime) / 1000;
    const int level = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    const int won = getStarNum();
    if (!Singleton<TableManager>::Get()->getCheckPointByID(level)) return;

    // A win with fewer stars than saved leaves the better result alone. An equal one is written,
    // so that a win without stars can still mark the level as passed.
    if (won >= user.getCheckPointStar(level)) user.updateCheckPoint(level, LEVEL_PASSED, won);
    if (level > user.getMaxOpenCheckPoint()) user.setMaxOpenCheckPoint(level);
    user.openLevelsAfter(level);
    user.saveToFile();  // the page that tells of it waits for the fireworks
    // Reports the stars of this win, even when fewer than the saved ones.
    Singleton<SyncControl>::Get()->addSyncCheckPointData(level, won, static_cast<unsigned>(seconds));
    // Rows that still march may take a building until then: it shows what was saved.
    for (const auto& [tag, star] : stars) Singleton<MessageManager>::Get()->removeMessageHandler(star.get());
}

float BalanceControl::getTimeLeft() const {
    return mCurMode ? mCurMode->getTimeLeft() : -1;
}

BaseStar* BalanceControl::getTargetStar(int tag) const {
    const auto star = stars.find(tag);
    return star == stars.end() ? nullptr : star->second.get();
}

int BalanceControl::getStarNum() const {
    int achieved = 0;
    for (const auto& [tag, star] : stars) achieved += star->getEndTag() == BaseStar::achieved;
    return achieved;
}

void BalanceControl::clean() {
    // Lets startCheckPoint accept a level again. The mode objects stay in the map, but their
    // countdown and registrations go.
    mCurMode = nullptr;
    for (const auto& [tag, mode] : modes) mode->clearData();
    stars.clear();
}
