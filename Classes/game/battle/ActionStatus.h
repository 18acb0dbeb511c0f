#pragma once

#include <string>

#include "engine/core/Object.h"
#include "game/battle/eCampType.h"

enum eActionStatus : int {
    EACTION_STATUS_Calm = 0,
    EACTION_STATUS_Alarmed = 1,    // an enemy has attacked
    EACTION_STATUS_HeavyLoss = 2,  // less than a quarter of the soldiers is left
    EACTION_STATUS_Loss = 3,       // less than half
};

// The mood of a building: whether it shows that it suffers. Distress comes in periods of three seconds, six
// at most, and ends when the soldiers recover.
class ActionStatus : public engine::Object {
public:
    static engine::Ptr<ActionStatus> create(eCampType camp, int buildKey);
    ActionStatus(eCampType camp, int buildKey);

    using Object::update;
    void update(int people, eCampType owner);
    void change(eCampType camp, int people);  // soldiers of that camp have arrived
    void reset();

    eActionStatus getCurStatus() const { return curStatus; }
    void setStatus(eActionStatus status);
    void addCaculateTime(eActionStatus status);  // begins a period
    bool play() const { return statusChanged; }
    void resetPlay() { statusChanged = false; }

private:
    const std::string& timerOf(eActionStatus status) const;

    eActionStatus curStatus = EACTION_STATUS_Calm;
    eCampType campType;
    int basePeople = 0;  // soldiers while it was calm
    int periodCount = 0;
    bool statusChanged = false;
    std::string heavyLossTimer, lossTimer;
};
