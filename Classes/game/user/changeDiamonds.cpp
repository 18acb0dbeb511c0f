/*
 * Books diamonds on the player's record and posts the change. The booking comes first, since the
 * message carries the new total.
 */
#include "game/user/changeDiamonds.h"

#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/user/UserObj.h"

void changeDiamonds(int amount, const std::string& reason) {
    Singleton<UserObj>::Get()->addGoldCoin(amount);
    tellDiamondChange(amount, reason);
}

void tellDiamondChange(int amount, const std::string& reason) {
    postMessage(MSG_MONEY_CHANGE, 1, 1, 0, amount, Singleton<UserObj>::Get()->getGoldCoin(), reason);
}
