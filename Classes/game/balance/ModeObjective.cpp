/*
 * Collects the objective buildings at the start and, after a change of owner, checks whether one
 * camp holds them all. The count of buildings is tested first and can decide the level alone.
 */
#include "game/balance/ModeObjective.h"

#include <algorithm>
#include <utility>

#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/BuildInsTable.h"

void ModeObjective::init() {
    BaseMode::init();
    objectives.clear();
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        const BuildIns* row = rowOf(*build);
        if (row && row->modeTarget == 1) objectives.push_back(key);
    }
}

// In a match the decision may have been put off: then every change is a reason to look again.
void ModeObjective::onOwnerChange(const MessageBuildDestroy& change) {
    // A winner left from an earlier change means that he couldn't be reported then. He is cleared
    // before decideByBuildings(), since doPvpFail() would otherwise report him although the
    // holders may have changed.
    const bool isPutOff = std::exchange(winner, ECAMP_TYPE_None) != ECAMP_TYPE_None;
    decideByBuildings();
    const bool isObjective =
        std::find(objectives.begin(), objectives.end(), change.getKeyID()) != objectives.end();
    if (isOver() || (!isObjective && !isPutOff)) return;

    const BattleControl& battle = *Singleton<BattleControl>::Get();
    eCampType holder = ECAMP_TYPE_None;
    for (const int key : objectives) {
        const BaseBuild* build = battle.getTargetBuild(key);
        if (!build) continue;
        if (holder != ECAMP_TYPE_None && build->getCamp() != holder) return;
        holder = build->getCamp();
    }
    // No objective was found, so only the count of buildings can decide.
    if (holder == ECAMP_TYPE_None) return;
    // Has to be set before doFail(), which in a match reads it to name the winner.
    winner = holder;
    if (holder == battle.getOwnCamp()) {
        doSuccess();
    } else {
        doFail();
    }
}
