#pragma once

#include "engine/core/Object.h"

// The request that the player waits for: written by the network, read by the connecting spinner.
class ConnectingEvent : public engine::Object {
public:
    void resetEvent() { mCurrTaskId = -1, mMaxWaitingTime = 7, mDelayTimes = 0, mIsAccepted = 0; }

    virtual int getCurrTaskId() const { return mCurrTaskId; }  // its command, -1: none
    virtual void setCurrTaskId(int command) { mCurrTaskId = command; }
    virtual int getMaxWaitingTime() const { return mMaxWaitingTime; }  // seconds without an answer
    virtual void setMaxWaitingTime(int seconds) { mMaxWaitingTime = seconds; }
    virtual int getDelayTimes() const { return mDelayTimes; }  // seconds until the spinner turns
    virtual void setDelayTimes(int seconds) { mDelayTimes = seconds; }
    virtual int getIsAccepted() const { return mIsAccepted; }  // 1: the answer is there
    virtual void setIsAccepted(int accepted) { mIsAccepted = accepted; }

private:
    int mCurrTaskId = -1;
    int mMaxWaitingTime = 7;
    int mDelayTimes = 0;
    int mIsAccepted = 0;
};
