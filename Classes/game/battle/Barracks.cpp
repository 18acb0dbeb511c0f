/*
 * Adds soldiers one at a time: product() polls a named countdown and restarts it after each
 * soldier. The pace comes from the table row's cycle with the camp's buffs applied, and the
 * building's, the neutral start's or the camp's limit halts it.
 */
#include "game/battle/Barracks.h"

#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BuffManager.h"
#include "game/battle/Camp.h"
#include "game/table/TableManager.h"

void Barracks::init() {
    BaseBuild::init();
    updateProductCycle();
}

float Barracks::getCycle() const {
    if (!getAttr() || getAttr()->productCycle <= 0) return 0;
    const float cycle = getAttr()->productCycle;
    // The buff works on a rate, so the cycle is inverted and turned back: 2 seconds go in as 0.5,
    // and if 1 comes out a soldier takes 1 second.
    const float speed = Singleton<BuffManager>::Get()->getBuffProduceSpeed(getCamp(), 1 / cycle);
    return speed > 0 ? 1 / speed : cycle;
}

// Where none are bred a running countdown is left alone: it counts again at a level that breeds.
void Barracks::updateProductCycle() {
    const float cycle = getCycle();
    if (cycle > 0) countdowns().createTimeCalcultor(timers.product, cycle);
}

bool Barracks::doFullPeopel() {
    addMinusOwnPeople(fillPeople);
    return true;
}

bool Barracks::isFull() const {
    if (ownPeople >= static_cast<float>(getAttr()->maxProduct)) return true;
    // A neutral one only grows back to its start.
    if (getCamp() == ECAMP_TYPE_Neutral && ownPeople >= static_cast<float>(buildInfo.people)) return true;
    const Camp* camp = getHolder();
    return camp && getBuildType() == EBUILD_TYPE_Barracks && camp->getAllUnit() >= camp->getUnitContent();
}

void Barracks::product() {
    if (countdowns().getTimeLeft(timers.product) != 0) return;
    const float cycle = getCycle();
    // Leaves the countdown as it is, so a full building asks again at the next call.
    if (cycle <= 0 || isFull()) return;
    setOwnPeople(ownPeople + 1);
    if (getHolder()) getHolder()->addProductPeople(1);
    countdowns().createTimeCalcultor(timers.product, cycle);
    postMessage(MSG_PRODUCT, getKeyID());
}
