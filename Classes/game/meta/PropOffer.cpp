/*
 * Finds the table row that sells a prop, filters repeated taps and carries out a purchase on the
 * device. Such a purchase books the prop first, then reports the spent diamonds, records the item
 * for syncing and tells the player.
 */
#include "game/meta/PropOffer.h"

#include "engine/stage/Stage.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/Window.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

namespace {
constexpr int textBought = 906;
}

const ItemBuyInfo* findPropOffer(int propId) {
    for (const auto& [row, offer] : Singleton<TableManager>::Get()->getItemBuyList()) {
        if (offer->propId == propId) return offer;
    }
    return nullptr;
}

bool isDoubleTap(const void* offer) {
    constexpr float moment = 1;
    static const void* last = nullptr;
    // The row's address stands for the offer: the same row is refused until the scheduled call
    // forgets it, while another row takes its place at once.
    if (offer == last) return true;
    last = offer;
    engine::Stage::get().overlay()->scheduleAfterTouch("purchase", moment, [](float) { last = nullptr; });
    return false;
}

void buyPropOffline(const ItemBuyInfo& offer, const char* reason) {
    Singleton<UserObj>::Get()->buyProp(offer.propId, offer.count, offer.price);
    tellDiamondChange(-offer.price, reason);
    postMessage(MSG_PROP_USER_DATA, offer.propId);
    Singleton<SyncControl>::Get()->addSyncUsePropData(offer.propId, offer.count);
    Window::showTextTip(Singleton<TableManager>::Get()->getText(textBought));
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
}
