/*
 * Notes the guarded buildings by key at the start and looks at them again after each change of
 * owner. Here the time running out is a success, unlike in BaseMode.
 */
#include "game/balance/ModeGuard.h"

#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/BuildInsTable.h"

void ModeGuard::init() {
    BaseMode::init();
    guarded.clear();
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        const BuildIns* row = rowOf(*build);
        if (row && row->guardTarget == 1) guarded.push_back(key);
    }
}

void ModeGuard::update() {
    if (isTimeOut()) doSuccess();
}

void ModeGuard::onOwnerChange(const MessageBuildDestroy&) {
    decideByBuildings();
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    for (const int key : guarded) {
        // Buildings may have decided the level already, or a guarded one just before; then the
        // rest is skipped.
        if (isOver()) return;
        const BaseBuild* build = battle.getTargetBuild(key);
        if (build && build->getCamp() != battle.getOwnCamp()) doFail();
    }
}
