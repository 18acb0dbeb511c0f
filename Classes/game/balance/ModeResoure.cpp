/*
 * Each target building has its own named countdown. When one runs out, update() gives the present
 * owner a point and restarts it, until a camp reaches winningScore. A change of owner starts the
 * countdown of a building that was neutral and ends the race for a player without buildings.
 */
#include "game/balance/ModeResoure.h"

#include <utility>

#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/table/BuildInsTable.h"

void ModeResoure::init() {
    BaseMode::init();
    lost = false;
    scores.clear();
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        const BuildIns* row = rowOf(*build);
        if (!row || row->modeTarget != 1) continue;
        // Neutral targets get a name too, but no countdown yet; update() passes over them until
        // onOwnerChange() starts one.
        const std::string& countdown = scores[key] = "score_" + std::to_string(key);
        if (build->getCamp() >= ECAMP_TYPE_Player && build->getCamp() <= ECAMP_TYPE_Pvp4) {
            startScoring(*build, countdown);
        }
    }
}

void ModeResoure::startScoring(const BaseBuild& build, const std::string& countdown) {
    countdowns().createTimeCalcultor(countdown, static_cast<float>(rowOf(build)->scoreInterval));
}

void ModeResoure::update() {
    if (isOver()) return;
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    for (const auto& [key, countdown] : scores) {
        if (!countdowns().hasKey(countdown) || countdowns().getTimeLeft(countdown) > 0) continue;
        const BaseBuild* build = battle.getTargetBuild(key);
        if (!build || build->getCamp() == ECAMP_TYPE_Neutral) continue;
        Camp* owner = battle.getTargetCamp(build->getCamp());
        if (!owner) continue;
        owner->setResScore(owner->getResScore() + 1);
        // Restarted after each point: one building with an interval of 2 needs 600 seconds for the
        // 300 points.
        countdowns().resetTimeCalcultor(countdown);
        postMessage(MSG_RES_MODE_SCORE);
        if (owner->getResScore() >= winningScore) {
            doEndMode(owner->getCampType());
            return;
        }
    }
}

void ModeResoure::onOwnerChange(const MessageBuildDestroy& change) {
    getBuildListSize();
    // None names no winner. Outside a match it is a defeat, as it isn't the own camp; in a match
    // doPvpFail() looks for the winner itself.
    if (ownBuilds <= 0) doEndMode(ECAMP_TYPE_None);
    const auto score = scores.find(change.getKeyID());
    // If the camp before wasn't neutral the countdown runs on, so the part of the interval that
    // has passed benefits the new owner.
    if (isOver() || change.getInitCamp() != ECAMP_TYPE_Neutral || score == scores.end()) return;
    // Taken from nobody: it begins to score. Each device of a match counts for itself.
    if (const BaseBuild* build = Singleton<BattleControl>::Get()->getTargetBuild(score->first)) {
        startScoring(*build, score->second);
    }
}

void ModeResoure::doEndMode(eCampType camp) {
    winner = camp;
    if (winner == Singleton<BattleControl>::Get()->getOwnCamp()) {
        doSuccess();
    } else {
        doFail();
    }
}

void ModeResoure::doFail() {
    // BaseMode::doFail() makes the same test, but returns nothing: without this one the prompt
    // could open though nothing may be decided.
    if (!canDecide()) return;
    BaseMode::doFail();
    // Leave, or stay? Whoever has lost everything is asked that already.
    const bool isAsked = Singleton<PvpControl>::Get()->getIsDead();
    // The exchange marks the loss at the first pass, so later calls in a match that goes on don't
    // open the prompt again.
    if (!std::exchange(lost, true) && Singleton<BattleControl>::Get()->getIsPvp() && !isAsked) {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_FAIL_PROMPT);
    }
}
