#pragma once

// The achievements, which the server counts.
// Not built yet: the achievements; none is ever reached
class AchieveControl {
public:
    void TipAchieveComplent() {}  // after a victory: tells which ones have just been reached
    void setIsPvpFight(bool /*fought*/) {}
};
