/*
 * Stores the count and from 20 wins on also gives the title; at 19 only the count changes.
 */
#include "game/pvp/WinnerControl.h"

#include "game/app/Singleton.h"
#include "game/user/UserObj.h"

void WinnerControl::setWinnerCount(int count) {
    constexpr int winsForTitle = 20;
    winnerCount = count;
    if (count >= winsForTitle) Singleton<UserObj>::Get()->setPlayerTitle(titleWinner);
}
