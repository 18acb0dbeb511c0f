#include "game/balance/ModeObjective.h"

#include <algorithm>

#include "game/app/Singleton.h"
#include "game/basic/BattleMessages.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/table/BuildInsTable.h"

void ModeObjective::init() {
    BaseMode::init();
    winner = ECAMP_TYPE_None;
    objectives.clear();
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        const BuildIns* row = rowOf(*build);
        if (row && row->modeTarget == 1) objectives.push_back(key);
    }
}

void ModeObjective::onOwnerChange(const MessageBuildDestroy& change) {
    decideByBuildings();
    if (isOver() || std::find(objectives.begin(), objectives.end(), change.getKeyID()) == objectives.end())
        return;

    const BattleControl& battle = *Singleton<BattleControl>::Get();
    eCampType holder = ECAMP_TYPE_None;
    for (const int key : objectives) {
        const BaseBuild* build = battle.getTargetBuild(key);
        if (!build) continue;
        if (holder != ECAMP_TYPE_None && build->getCamp() != holder) return;
        holder = build->getCamp();
    }
    if (holder == ECAMP_TYPE_None) return;
    winner = holder;
    if (holder == battle.getOwnCamp()) {
        doSuccess();
    } else {
        doFail();
    }
}

bool ModeObjective::doPvpFail() {
    if (BaseMode::doPvpFail() || winner == ECAMP_TYPE_None) return false;
    PvpControl& match = *Singleton<PvpControl>::Get();
    const int uin = match.getWinUidByCamp(winner);
    if (uin == nobodyHasCamp) return false;
    clearData();
    match.getPvPProxy()->sendEnd(uin);
    return true;
}
