#pragma once

// Random matches won in a row.
// Not built yet: rewards and titles for them
class WinnerControl {
public:
    void setWinnerCount(int count) { winnerCount = count; }
    int getWinnerCount() const { return winnerCount; }
    bool getIsGet() const { return isGet; }
    void setIsGet(bool taken) { isGet = taken; }  // the reward for the present count
    bool getCanGet() const { return !isGet && winnerCount != 0; }

private:
    int winnerCount = 0;
    bool isGet = false;
};
