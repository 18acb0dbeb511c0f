#include "game/user/changeDiamonds.h"

#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/user/UserObj.h"

void changeDiamonds(int amount, const std::string& reason) {
    Singleton<UserObj>::Get()->addGoldCoin(amount);
    tellDiamondChange(amount, reason);
}

void tellDiamondChange(int amount, const std::string& reason) {
    const int left = Singleton<UserObj>::Get()->getGoldCoin();
    Singleton<MessageManager>::Get()->sendMessage(MSG_MONEY_CHANGE,
                                                  formatText("1 1 0 %d %d %s", amount, left, reason));
}
