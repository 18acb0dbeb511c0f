/*
 * Sets its level to 0 after the base set-up and adds fillPeople on request.
 */
#include "game/battle/Institute.h"

void Institute::init() {
    BaseBuild::init();
    level = 0;
}

bool Institute::doFullPeopel() {
    addMinusOwnPeople(fillPeople);
    return true;
}
