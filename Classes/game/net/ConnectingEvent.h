#pragma once

#include "engine/core/Object.h"
#include "game/app/Value.h"

// The request that the player waits for: written by the network, read by the connecting spinner.
class ConnectingEvent : public engine::Object {
public:
    void resetEvent() { mCurrTaskId = -1, mMaxWaitingTime = 7, mDelayTimes = 0, mIsAccepted = 0; }

    VALUE(int, CurrTaskId, -1);     // its command, -1: none
    VALUE(int, MaxWaitingTime, 7);  // seconds without an answer
    VALUE(int, DelayTimes, 0);      // seconds until the spinner turns
    VALUE(int, IsAccepted, 0);      // 1: the answer is there
};
