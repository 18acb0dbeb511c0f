/*
 * Sends purchases and uses of props to the server and books the purchases that it confirms.
 * doBuyPropRsp() sorts a reply by item id into energy, power or a prop, and the matching credit
 * function changes the player's holdings and updates the screens. The level that bought power is
 * meant for waits in waitingLevel between request and reply. Uses made without a connection go to
 * SyncControl instead.
 */
#include <algorithm>

#include "ClientSvrMsg.pb.h"
#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/MessageManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Window.h"
#include "game/net/NetManager.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

// What the server hears of props, and the purchases that it has confirmed.

namespace {

constexpr int itemEnergy = 1001;  // for matches
constexpr int itemPower = 1002;   // for levels; all other items are props
constexpr int energyPerPurchase = 50;
constexpr int lastEnergyPrice = 50;  // the last row of the prices
constexpr int powerPerIcon = 50;
constexpr engine::Vec2 iconStart = {-197, 19};  // from the middle of the screen

constexpr int replyOk = 0, replyNoDiamonds = 6002;
constexpr int textNoDiamonds = 413, textBought = 906, textNoDiamondsTitle = 910;

// A window that is not found is simply skipped.
void close(const char* window) {
    if (Window* found = Window::find(window)) found->setShow(false);
}

void creditEnergy(int price) {
    const UserObj::OneSave save(player());
    const int purchases = player().getEnergyBuyCount();
    // The price is the row for the purchases made so far, so the count must be read before it
    // grows. The reply's price serves only when there is no row.
    const PowerBuy* row = tables().getPowerBuy(purchases);
    changeDiamonds(-(row ? row->getEnergyNum() : price), "PropsControl::doBuyPropRsp EnergyType");
    player().addPvpPower(energyPerPurchase, false);
    postMessage(MSG_ENERGY_CHANGE);
    // The count stops at the last row: 49 becomes 50, and 50 stays 50, so later purchases keep
    // using that price.
    player().setEnergyBuyCount(std::min(purchases + 1, lastEnergyPrice));
}

// Bought in the dialog before a level, power leads straight into it, unless the player has gone on.
void creditPower(int price, int count, int level) {
    const UserObj::OneSave save(player());
    const engine::Size screen = engine::Stage::get().windowSize();
    // Receives the power from before the purchase, so it has to run ahead of addPvePower().
    Singleton<PageFunction>::Get()->getActionPowerLayer()->addItem("ui/general/general_Energy.png",
                                                                   {screen.width / 2, screen.height / 2},
                                                                   powerPerIcon, player().getPvePower());
    changeDiamonds(-price, "PropsControl::doBuyPropRsp PowerType");
    player().addPvePower(count, false);
    const bool isThere = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId == level;
    // The power is already credited here; only the jump into the level is skipped.
    if (!isThere || !Window::isOpen("LevelDialog.csb")) return;
    close("ShopDialog.csb");
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_GAME);
    close("LevelDialog.csb");
    GenerlDialog::hide();
}

void creditProp(int id, int price, int count) {
    // An unknown id loses just the flying icon; the purchase below is booked all the same.
    if (const PropInfo* prop = tables().getPropInfoById(id)) {
        const engine::Size screen = engine::Stage::get().windowSize();
        const auto icon = engine::Sprite::create(prop->icon);
        icon->setScale(0.5f);
        Singleton<PageFunction>::Get()->getActionPackageLayer()->addItem(
            icon, engine::Vec2{screen.width / 2, screen.height / 2} + iconStart, 0, 0);
    }
    player().buyProp(id, count, price);
    for (const eMessageType news : {MSG_ITEM_OPERATION, MSG_MONEY_CHANGE}) {
        postMessage(news, 0, id, 0, count, 0, price, "ShopDetailed::onMenuItemAction");
    }
    // Makes the bar refresh the places that hold this prop, through onReceiveMassage().
    postMessage(MSG_PROP_USER_DATA, id);
    Singleton<SyncControl>::Get()->addSyncUsePropData(id, count);
}

}  // namespace

void PropsControl::sendBuyPropRqst(int itemId, int price, int count, int level) {
    // Other purchases leave the level alone, so one made in between does not disturb a power
    // purchase still waiting for its reply.
    if (itemId == itemPower) waitingLevel = level;
    proxy.sendBuyPropRqst(itemId, price, count);
}

void PropsControl::sendUsePropRqst(int itemId, int count) {
    if (Singleton<NetManager>::Get()->IsConnect()) {
        proxy.sendUsePropRqst(itemId, count);
    } else {
        // Uses are stored as negative counts and purchases as positive ones: using one adds -1,
        // buying five adds 5.
        Singleton<SyncControl>::Get()->addSyncUsePropData(itemId, -count);
    }
}

// Nothing to book, since setCdTime() took the prop from the player before the request went out.
void PropsControl::doUsePropRsp(const pelko::CSUseItemResp& reply) {
    engine::log("[CSUseItemResp:] Ret:%u", reply.ret());
}

void PropsControl::doBuyPropRsp(const pelko::CSBuyItemResp& reply) {
    const int id = static_cast<int>(reply.itemid()), count = toCount(reply.count());
    const int price = toCount(reply.price());
    engine::log("[CSBuyItemResp:] Ret:%u, ItemId:%d, Count:%d", reply.ret(), id, count);
    if (reply.ret() == replyNoDiamonds) {
        postMessage(MSG_MONEY_CHANGE);
        GenerlDialog::show(text(textNoDiamondsTitle), text(textNoDiamonds), true);
        return;
    }
    // Any other error, or a price above what the player has here, ends the matter without
    // crediting anything.
    if (reply.ret() != replyOk || static_cast<uint32_t>(player().getGoldCoin()) < reply.price()) return;

    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
    if (id == itemEnergy) {
        creditEnergy(price);
    } else if (id == itemPower) {
        creditPower(price, count, waitingLevel);
    } else {
        creditProp(id, price, count);
    }
    // Recorded once for all three kinds of purchase, after the player's holdings have changed.
    Singleton<SyncControl>::Get()->addSyncUseDiamondData(id, count, price);

    if (Singleton<GamePrecedure>::Get()->getEnterGame() && Window::isOpen("ShopDetailed.csb")) {
        close("ShopDetailed.csb");
    }
    Window::showTextTip(text(textBought));
    if (Window::isOpen("backpackDialog.csb") && Window::isOpen("ShopDialog.csb")) {
        // With both windows open the shop is left through its own back action, not through
        // close().
        Window::find("ShopDialog.csb")->onMenuItemAction("onBack", nullptr);
    }
}
