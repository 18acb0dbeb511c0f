/*
 * Adds up the frame times and, when a turn is due, lets each building of the AI's camp run its
 * rules.
 */
#include "game/ai/Policy.h"

#include "game/ai/AI.h"
#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"

void Policy::update(float seconds) {
    constexpr float turn = 1;
    clock += seconds;
    if (clock < turn) return;
    // The surplus is dropped: steps of 0.4 s give a turn at 1.2 s, then counting restarts.
    clock = 0;
    const Camp* camp = getTargetCamp();
    if (!camp) return;
    for (const auto& [key, build] : camp->getBuildList()) build->doAIState();
}

// Needs setAITarget first.
eCampType Policy::getPolicyCamp() const {
    return target->getCampType();
}
Camp* Policy::getTargetCamp() const {
    return Singleton<BattleControl>::Get()->getTargetCamp(getPolicyCamp());
}
