/*
 * Adds a shot countdown to the set-up of the base building, unless the interval is zero or
 * negative.
 */
#include "game/battle/Turret.h"

#include "game/basic/TimeCalculator.h"

void Turret::init() {
    BaseBuild::init();
    const float interval = getShotInterval();
    if (interval > 0) countdowns().createTimeCalcultor(timers.attact, interval);
}

bool Turret::doFullPeopel() {
    addMinusOwnPeople(fillPeople);
    return true;
}
