/*
 * Follows the number of soldiers in a building and derives its mood from the share that is left.
 * update sets the base while calm, handles a new owner and expired periods, and then passes on to
 * change, which compares people with the base. Each period is a named countdown, and
 * addCaculateTime starts it and counts it. reset leads back to calm, where the base follows the
 * soldiers again.
 */
#include "game/battle/ActionStatus.h"

#include "game/basic/TimeCalculator.h"

namespace {

constexpr float periodSeconds = 3;
constexpr int mostPeriods = 6;

// Key and status are both in the name, so neither buildings nor the two levels share a countdown:
// building 7 in heavy loss has "ActionStatu_7_2".
std::string timerName(int buildKey, eActionStatus status) {
    return "ActionStatu_" + std::to_string(buildKey) + "_" + std::to_string(status);
}

}  // namespace

engine::Ptr<ActionStatus> ActionStatus::create(eCampType camp, int buildKey) {
    return engine::make<ActionStatus>(camp, buildKey);
}

ActionStatus::ActionStatus(eCampType camp, int buildKey)
    : campType(camp),
      heavyLossTimer(timerName(buildKey, EACTION_STATUS_HeavyLoss)),
      lossTimer(timerName(buildKey, EACTION_STATUS_Loss)) {}

const std::string& ActionStatus::timerOf(eActionStatus status) const {
    return status == EACTION_STATUS_HeavyLoss ? heavyLossTimer : lossTimer;
}

void ActionStatus::setStatus(eActionStatus status) {
    // Only a real change raises the flag that play() reports; it stays up until resetPlay().
    if (status != curStatus) statusChanged = true;
    curStatus = status;
}

void ActionStatus::update(int people, eCampType owner) {
    if (curStatus == EACTION_STATUS_Calm) basePeople = people;
    if (owner != campType) {
        campType = owner;
        reset();
        // The new owner's soldiers are the measure from here on, not those of the camp that lost
        // the building.
        basePeople = people;
    }
    const bool distressed = curStatus == EACTION_STATUS_HeavyLoss || curStatus == EACTION_STATUS_Loss;
    if (distressed && countdowns().getTimeLeft(timerOf(curStatus)) == 0) {
        // change starts the first period and this line up to five more; when the sixth ends, the
        // mood turns calm though the soldiers are still few, and the next update takes their
        // number as the new base.
        if (periodCount < mostPeriods) {
            addCaculateTime(curStatus);
        } else {
            reset();
        }
    }
    change(owner, people);
}

void ActionStatus::change(eCampType camp, int people) {
    // Also keeps the division below from a zero base.
    if (basePeople == 0) return;
    if (curStatus == EACTION_STATUS_Calm) {
        if (camp != campType) setStatus(EACTION_STATUS_Alarmed);
        return;
    }
    const float left = static_cast<float>(people) / static_cast<float>(basePeople);
    if (left > 0.5f) {
        if (curStatus != EACTION_STATUS_Alarmed) reset();
        return;
    }
    // With a base of 40, 21 soldiers are enough, 20 down to 10 are a loss, and 9 are a heavy one.
    const eActionStatus distress = left < 0.25f ? EACTION_STATUS_HeavyLoss : EACTION_STATUS_Loss;
    if (distress == curStatus) return;
    setStatus(distress);
    addCaculateTime(distress);
}

void ActionStatus::addCaculateTime(eActionStatus status) {
    if (status != EACTION_STATUS_HeavyLoss && status != EACTION_STATUS_Loss) return;
    // Only one level runs at a time. Going from one to the other uses up a period too, as both
    // share periodCount.
    countdowns().removeTimeCalcultor(status == EACTION_STATUS_HeavyLoss ? lossTimer : heavyLossTimer);
    countdowns().createTimeCalcultor(timerOf(status), periodSeconds);
    ++periodCount;
}

void ActionStatus::reset() {
    setStatus(EACTION_STATUS_Calm);
    periodCount = 0;
    countdowns().removeTimeCalcultor(heavyLossTimer);
    countdowns().removeTimeCalcultor(lossTimer);
}
