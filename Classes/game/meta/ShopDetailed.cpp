/*
 * Shows one offer and sells it. show looks the offer up by its prop and keeps only the row id in
 * mOffer; onShow and onBuy read the row from the table again through that id. onBuy sends a
 * request when the channel is online and otherwise books the purchase at once, while a player who
 * is short of diamonds gets a tip or is asked to visit the shop. Closing the window or declining
 * the visit also ends the wait for MSG_AFTER_BUY_DIAMOND.
 */
#include "game/meta/ShopDetailed.h"

#include "engine/ui/Find.h"
#include "engine/ui/Widgets.h"
#include "game/app/ChannelApi.h"
#include "game/app/GamePrecedure.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/meta/PropOffer.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

constexpr int textNotice = 400, textNoDiamonds = 413, textVisitShop = 904;
constexpr int diamondPage = 1;  // of the shop
constexpr const char* reason = "ShopDetailed::onMenuItemAction";

void play(eMusicType sound) {
    Singleton<SoundManager>::Get()->playMusicEffect(sound, false);
}

// Who opened this window may wait for the player's next diamonds, to buy the prop with them.
void decline() {
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
}

void answerVisit(const engine::Widget* sender) {
    GenerlDialog::hide();
    // Only m_close declines; a press on something else leads to the shop, and the wait for
    // diamonds goes on.
    if (sender->name() == "m_close") return decline();
    if (!Window::isOpen("ShopDialog.csb")) Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    // Posted even if the shop was open already, as it may be showing the props.
    postMessage(MSG_SHOP_BUY_ITEM, diamondPage);
}

}  // namespace

void ShopDetailed::show(int propId) {
    auto* const window = dynamic_cast<ShopDetailed*>(Create("ShopDetailed.csb"));
    if (!window) return;
    if (const ItemBuyInfo* const offer = findPropOffer(propId)) window->mOffer = offer->id;
    window->setShow(false);  // in a level it may still lie below the shop, with another prop
    window->setShow(true);
}

bool ShopDetailed::init() {
    engine::Node* const root = loadUI("ui/ShopDetailed.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    return true;
}

void ShopDetailed::onShow() {
    if (const ItemBuyInfo* const offer = tables().getItemBuyById(mOffer)) refresh(*offer);
}

void ShopDetailed::refresh(const ItemBuyInfo& offer) {
    const auto write = [this](const char* label, const std::string& text) {
        if (auto* const found = engine::find<engine::Text>(getUIRoot(), label)) found->setText(text);
    };
    const engine::Node* const icon = engine::find<engine::Node>(getUIRoot(), "icon_Node");
    if (auto* const picture = engine::find<engine::Picture>(icon, "Image_2")) {
        picture->setPicture(offer.image);
        picture->setSize({120, 120});
    }
    write("Text_3", std::to_string(offer.price));
    const PropInfo* const prop = tables().getPropInfoById(offer.propId);
    // An unknown prop leaves the new picture and price in place, but the three texts below stay as
    // they were.
    if (!prop) return;
    write("mHead", prop->propName);
    write("describe_txt", prop->propDesc);
    write("describe_txt_0_0", prop->useHint);
}

// The buttons for a number do nothing: the offer says how many there are.
void ShopDetailed::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose") {
        setShow(false);
        decline();
        return play(EFFECT_BACK);
    }
    // A request to the server goes out without the click sound; the other outcomes, a refused
    // purchase included, fall through to it.
    if (name == "onBuy" && onBuy()) return;
    play(EFFECT_CLICK);
}

bool ShopDetailed::onBuy() {
    const ItemBuyInfo* const offer = tables().getItemBuyById(mOffer);
    // A repeated tap ends here, before the checks that could open a dialog.
    if (isDoubleTap(offer)) return false;
    if (!offer || !tables().getPropInfoById(offer->propId) || player().getGoldCoin() < offer->price) {
        tellOfMissingDiamonds();
        return false;
    }
    if (Singleton<ChannelApi>::Get()->isOnlineSdk()) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(offer->propId, offer->price, offer->count);
        return true;
    }
    buyAtOnce(*offer);
    return false;
}

void ShopDetailed::buyAtOnce(const ItemBuyInfo& offer) {
    // The prop is looked up without a null check, since onBuy has already made sure that it
    // exists.
    const auto flying = engine::Sprite::create(tables().getPropInfoById(offer.propId)->icon);
    flying->setScale(0.5f);
    const engine::Node* const icon = getUIRoot()->findName("icon_Node");
    // Without the icon the sprite gets the zero point as its start.
    Singleton<PageFunction>::Get()->getActionPackageLayer()->addItem(
        flying, icon ? icon->toWorld({0, 0}) : engine::Vec2{}, 0, 0);

    buyPropOffline(offer, reason);
    Singleton<SyncControl>::Get()->addSyncUseDiamondData(offer.propId, offer.count, offer.price);
    if (Singleton<GamePrecedure>::Get()->getEnterGame()) setShow(false);
    postMessage(MSG_ITEM_OPERATION, 0, offer.propId, 0, offer.count, 0, offer.price, reason);
}

// A match doesn't wait, so there the player is not led away from it.
void ShopDetailed::tellOfMissingDiamonds() {
    const bool inMatch = battle().isBorning() && battle().getIsPvp();
    // Outside a battle the window closes and the dialog asks; in a match it closes and only a tip
    // appears; in a battle against the computer it stays open while the dialog asks.
    if (!battle().isBorning() || inMatch) setShow(false);
    if (inMatch) return showTextTip(text(textNoDiamonds));
    GenerlDialog::show(text(textNotice), text(textVisitShop), answerVisit, true, true);
}
