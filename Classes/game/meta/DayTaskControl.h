#pragma once

// The missions of the day.
// Not built yet: the missions; none is ever done
class DayTaskControl {
public:
    void checkShowTip() {}  // tells the hub whether a reward waits
};
