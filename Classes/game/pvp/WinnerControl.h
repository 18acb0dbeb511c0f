#pragma once

#include "game/pvp/WinnerProxy.h"

class WinnerDialog;

// Random matches won in a row. The server has the true count and pays diamonds for it once; between its
// words the count goes on here.
class WinnerControl {
public:
    virtual WinnerDialog* getWinnerDialogPtr() const { return winnerDialog; }  // null while it is closed
    virtual void setWinnerDialogPtr(WinnerDialog* shown) { winnerDialog = shown; }
    virtual bool getIsGet() const { return isGet; }  // the reward was claimed
    virtual void setIsGet(bool claimed) { isGet = claimed; }
    virtual int getWinnerCount() const { return winnerCount; }
    virtual int getGetWinnerCount() const { return claimedWinnerCount; }  // it was claimed at so many wins
    virtual void setGetWinnerCount(int count) { claimedWinnerCount = count; }

    void setWinnerCount(int count);  // 20 wins make a champion, and he stays one
    bool getCanGet() const { return !isGet && winnerCount != 0; }

    void sendWinnerValueRqst() { proxy.sendWinnerValueRqst(); }
    void sendGetRqst() { proxy.sendGetRqst(winnerCount); }  // claims the reward

private:
    WinnerDialog* winnerDialog = nullptr;
    bool isGet = false;
    int winnerCount = 0;
    int claimedWinnerCount = 0;
    WinnerProxy proxy;
};
