/*
 * Builds a cell from its layout, greys the icon at a count of zero and hands taps to the callback
 * that the grid has set. A tap on a prop that has run out also registers the cell for the diamond
 * message and opens the shop for it. When that message comes and the coins cover the price, the
 * purchase is requested from the server or, without the online SDK, made locally.
 */
#include "game/ui/dialogs/BackPropInfoNode.h"

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ui/Window.h"
#include "game/basic/ui/setGray.h"
#include "game/meta/PropOffer.h"
#include "game/meta/ShopDetailed.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

MessageManager& bus() {
    return *Singleton<MessageManager>::Get();
}

}  // namespace

engine::Ptr<BackPropInfoNode> BackPropInfoNode::create(int propId, int count) {
    return engine::make<BackPropInfoNode>(propId, count);
}

bool BackPropInfoNode::init() {
    if (!Layer::init()) return false;
    const auto layout = engine::loadLayout("ui/backPackItem.csb");
    // A cell without a layout still counts as made: mRoot stays null, and the size and frame
    // methods check for that.
    if (!layout) return true;
    mRoot = layout.get();
    if (auto* area = engine::find<engine::Widget>(mRoot, "Panel_1")) {
        area->onClick([this](engine::Widget*) { onSelectCallback(); });
    }
    const PropInfo* const prop = Singleton<TableManager>::Get()->getPropInfoById(mPropId);
    auto* const icon = engine::find<engine::Picture>(mRoot, "ItemBg");
    if (icon && prop) {
        icon->setPicture(prop->icon);
        if (mCount == 0) setGray(icon->sprite());
    }
    if (auto* count = engine::find<engine::Text>(mRoot, "ItemCount")) count->setText(std::to_string(mCount));
    hideSelectFrame();
    add(layout);
    return true;
}

engine::Size BackPropInfoNode::getNodeSize() const {
    const engine::Node* const button = mRoot ? mRoot->findName("ItemButton") : nullptr;
    // The fallback size keeps the grid's spacing usable when the layout or its button is missing.
    return button ? button->size() : engine::Size{125, 125};
}

void BackPropInfoNode::showSelectFrame(bool show) {
    if (engine::Node* const frame = mRoot ? mRoot->findName("ImageSelect") : nullptr) frame->setVisible(show);
}

void BackPropInfoNode::onSelectCallback() {
    if (!mChosen) return;
    if (mCount < 1) {
        // The previous registration goes first, so that the cell tapped last takes over the wait
        // from an earlier one.
        bus().removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
        bus().regisiterMessageHandler(MSG_AFTER_BUY_DIAMOND, this);
        ShopDetailed::show(mPropId);
    }
    mChosen(mPropId);
    showSelectFrame(true);
}

// While the diamonds don't suffice it goes on waiting.
void BackPropInfoNode::onReceiveMassage(GameMessage*) {
    const ItemBuyInfo* const offer = findPropOffer(mPropId);
    // At a price of 30, a player with 29 coins gets no further, while exactly 30 is enough.
    if (!offer || Singleton<UserObj>::Get()->getGoldCoin() < offer->price) return;
    if (Singleton<ChannelApi>::Get()->isOnlineSdk()) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(offer->propId, offer->price, offer->count);
    } else {
        buyPropOffline(*offer, "BackPropInfoNode::onReceiveMassage");
        if (Window::isOpen("ShopDialog.csb")) {
            // Takes the same path as the shop's own back button.
            Window::find("ShopDialog.csb")->onMenuItemAction("onBack", nullptr);
        }
    }
}
