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

private:
    DayTaskProxy mProxy;
};
