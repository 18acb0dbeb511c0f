#include "game/balance/ModeSurvival.h"

#include "game/app/Singleton.h"
#include "game/battle/BattleControl.h"

void ModeSurvival::init() {
    BaseMode::init();
    getBuildListSize();
    getFormationListSize();
}

void ModeSurvival::update() {
    if (!isTimeOut()) return;
    getBuildListSize();
    getFormationListSize();
    // In a match everybody who lasted so long has won, and a failure would leave it without a winner.
    const bool gone = ownBuilds <= 0 && ownFormations <= 0 && !Singleton<BattleControl>::Get()->getIsPvp();
    if (gone) {
        doFail();
    } else {
        doSuccess();
    }
}

void ModeSurvival::onFight() {
    getFormationListSize();
    decide();
}

void ModeSurvival::onOwnerChange(const MessageBuildDestroy&) {
    getBuildListSize();
    decide();
}

void ModeSurvival::decide() {
    if (enemyBuilds <= 0 && enemyFormations <= 0) {
        doSuccess();
    } else if (ownBuilds <= 0 && ownFormations <= 0) {
        doFail();
    }
}
