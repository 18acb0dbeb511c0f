#pragma once

// Random matches won in a row.
// Not built yet: rewards and titles for them
class WinnerControl {
public:
    void setWinnerCount(int count) { winnerCount = count; }
    int getWinnerCount() const { return winnerCount; }

private:
    int winnerCount = 0;
};
