#include "game/ui/dialogs/LevelRestart.h"

#include "game/app/ChannelApi.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int powerItem = 1002;
constexpr int price = 50;  // diamonds, for as much power

std::string text(int id) {
    return Singleton<TableManager>::Get()->getText(id);
}

}  // namespace

bool LevelRestart::restartLevel() {
    const int levelId = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    const CheckPoint* level = Singleton<TableManager>::Get()->getCheckPointByID(levelId);
    const int64_t power = Singleton<UserObj>::Get()->getPvePower();
    if (level && power >= level->powerCost) {
        openBattle();
        dialog.setShow(false);
        return true;
    }
    GenerlDialog::show(
        text(400), text(407) + "," + text(901) + "?",
        [this](engine::Widget* sender) { onCallBackBuyPower(sender); }, false, true);
    return false;
}

// The battle is the present page, and a request for that one would be dropped.
void LevelRestart::openBattle() {
    PageFunction& pages = *Singleton<PageFunction>::Get();
    pages.setCurrentUIType(PAGE_SELECT_LEVEL);
    pages.gotoFunction(PAGE_GAME);
}

void LevelRestart::onCallBackBuyPower(engine::Widget*) {
    UserObj& user = *Singleton<UserObj>::Get();
    if (user.getGoldCoin() < price) {
        GenerlDialog::show(
            text(400), text(904), [this](engine::Widget* sender) { onCallBackBuyDiamond(sender); }, false,
            true);
        return;
    }
    if (Singleton<ChannelApi>::Get()->isOnlineSdk()) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(powerItem, price, price);
        return;
    }
    user.addPvePower(price, false);
    user.addGoldCoin(-price);
    Singleton<MessageManager>::Get()->sendMessage(MSG_MONEY_CHANGE, "1 1 0 " + std::to_string(-price) + " " +
                                                                        std::to_string(user.getGoldCoin()) +
                                                                        " LevelDialog::onCallBackBuyPower");
    openBattle();
    dialog.setShow(false);
    GenerlDialog::hide();
}

void LevelRestart::onCallBackBuyDiamond(engine::Widget*) {
    GenerlDialog::hide();
    const Window* shop = Window::Create("ShopDialog.csb");
    if (!shop) return;
    if (!shop->isShow()) Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    Singleton<MessageManager>::Get()->sendMessage(MSG_SHOP_BUY_ITEM, "1");
}
