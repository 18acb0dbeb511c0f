#pragma once

// Asks the server for the missions.
// Not built yet: the requests
class DayTaskProxy {
public:
    void sendMissionListReq() {}  // those of today
};

// The missions of the day.
// Not built yet: the missions; none is ever done
class DayTaskControl {
public:
    void checkShowTip() {}  // tells the hub whether a reward waits
    DayTaskProxy* getProxy() { return &mProxy; }

    bool getIsRand() const { return mIsRand; }  // the player has asked for a random match
    void setIsRand(bool asked) { mIsRand = asked; }
    int getWinningNum() const { return 3; }        // matches to win in a row
    int getWinCount() const { return mWinCount; }  // so many are won
    void setWinCount(int count) { mWinCount = count; }

private:
    DayTaskProxy mProxy;
    bool mIsRand = false;
    int mWinCount = 0;
};
