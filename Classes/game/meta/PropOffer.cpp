#include "game/meta/PropOffer.h"

#include "game/app/FormatText.h"
#include "game/basic/ui/Window.h"
#include "game/battle/postMessage.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {
constexpr int textBought = 906;
}

const ItemBuyInfo* findPropOffer(int propId) {
    for (const auto& [row, offer] : Singleton<TableManager>::Get()->getItemBuyList()) {
        if (offer->propId == propId) return offer;
    }
    return nullptr;
}

void buyPropOffline(const ItemBuyInfo& offer, const char* reason) {
    UserObj& player = *Singleton<UserObj>::Get();
    MessageManager& bus = *Singleton<MessageManager>::Get();
    player.buyProp(offer.propId, offer.count, offer.price);
    bus.sendMessage(MSG_MONEY_CHANGE,
                    formatText("1 1 0 %d %d %s", -offer.price, player.getGoldCoin(), reason));
    postMessage(MSG_PROP_USER_DATA, offer.propId);
    Singleton<SyncControl>::Get()->addSyncUsePropData(offer.propId, offer.count);
    Window::showTextTip(Singleton<TableManager>::Get()->getText(textBought));
    bus.removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
}
