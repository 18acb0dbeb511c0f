/*
 * Starts the selected level or leads the player to the means for it. restartLevel() opens the
 * battle if the power suffices and otherwise asks a chain of questions: first power for diamonds,
 * then, if these are short, the shop. Offline a purchase is booked here and the battle opens at
 * once; online only a request is sent.
 */
#include "game/ui/dialogs/LevelRestart.h"

#include "game/app/ChannelApi.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

bool hasPowerForLevel() {
    const CheckPoint* level =
        tables().getCheckPointByID(Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId);
    return level && player().getPvePower() >= static_cast<int64_t>(level->powerCost);
}

void buyPowerOffline(const std::string& reason) {
    // Both changes fall within the life of save. The balance is not tested here, so callers check
    // for 50 diamonds first: 120 becomes 70.
    const UserObj::OneSave save(player());
    player().addPvePower(powerPrice, false);
    changeDiamonds(-powerPrice, reason);
}

bool LevelRestart::restartLevel() {
    if (hasPowerForLevel()) {
        openBattle();
        return true;
    }
    GenerlDialog::ask(text(407) + "." + text(901),
                      [this](engine::Widget* sender) { onCallBackBuyPower(sender); });
    return false;
}

// In a battle that one is the present page, and a request for it would be dropped.
void LevelRestart::openBattle() {
    PageFunction& pages = *Singleton<PageFunction>::Get();
    pages.setCurrentUIType(PAGE_SELECT_LEVEL);
    pages.gotoFunction(PAGE_GAME);
    dialog.setShow(false);
}

void LevelRestart::onCallBackBuyPower(engine::Widget*) {
    if (player().getGoldCoin() >= powerPrice) {
        buyAndStart("LevelDialog::onCallBackBuyPower");
        return;
    }
    GenerlDialog::ask(text(904), [this](engine::Widget* sender) { onCallBackBuyDiamond(sender); });
}

bool LevelRestart::buyAndStart(const std::string& reason) {
    const bool isOnline = Singleton<ChannelApi>::Get()->isOnlineSdk();
    // Without a connection nothing is sent and the question stays open, as it is hidden only after
    // this test.
    if (isOnline && !Singleton<NetManager>::Get()->checkConnect()) return false;
    GenerlDialog::hide();
    if (isOnline) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(
            powerItem, powerPrice, powerPrice,
            Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId);
        return false;
    }
    buyPowerOffline(reason);
    openBattle();
    return true;
}

void LevelRestart::onCallBackBuyDiamond(engine::Widget*) {
    GenerlDialog::hide();
    const Window* shop = Window::Create("ShopDialog.csb");
    if (!shop) return;
    // This comes before the shop opens, so that a purchase there is heard. In a class that does
    // not override it, no start follows the purchase.
    waitForDiamonds();
    if (!shop->isShow()) Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    postMessage(MSG_SHOP_BUY_ITEM, 1);
}
