#include "game/act/ActLoginItem.h"

#include "engine/core/Log.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/act/ActControl.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/table/eItem.h"
#include "game/ui/dialogs/GiftAwardDialog.h"

namespace {

constexpr engine::Vec2 middle = {90, 211};

void endGuide() {
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    engine::log("[GUIDE]### END to get Fuli message");
}

struct Shown {
    int count = 0;
    std::string icon, name;
};

// A card has room for one thing of the gift.
Shown mainThing(int giftId) {
    const TableManager& tables = *Singleton<TableManager>::Get();
    const GiftAward* const gift = tables.getGiftAward(giftId);
    if (!gift) return {};
    const struct {
        int count, itemId, textId;
    } currencies[] = {{gift->diamond, ITEM_DIAMONDS, 700},
                      {gift->pvePower, ITEM_POWER, 701},
                      {gift->pvpPower, ITEM_ENERGY, 702}};
    for (const auto& [count, itemId, textId] : currencies) {
        if (count > 0) return {count, GiftAwardDialog::iconOf(itemId), tables.getText(textId)};
    }
    if (gift->items.empty()) return {};
    const auto& [propId, count] = *gift->items.begin();
    const PropInfo* const prop = tables.getPropInfoById(propId);
    return {count, GiftAwardDialog::iconOf(propId), prop ? prop->propName : ""};
}

}  // namespace

bool ActLoginItem::init() {
    const auto card = engine::loadLayout("ui/ActLoginAwardItem.csb");
    if (!card) return false;
    card->setPosition(middle);
    add(card);
    mDay = engine::find<engine::Text>(card, "Text_1");
    mName = engine::find<engine::Text>(card, "Text_18_0");
    const auto* const thing = engine::find<engine::Node>(card, "ProjectNode_1");
    mIcon = engine::find<engine::Picture>(thing, "Image_2");
    mCount = engine::find<engine::Text>(thing, "Text_1");
    mClaimableImage = engine::find<engine::Node>(card, "Image_47");
    mNotYetImage = engine::find<engine::Node>(card, "Image_47_1");
    mClaimedImage = engine::find<engine::Node>(card, "Image_47_0");
    mButton = engine::find<engine::Widget>(card, "Button_3");
    if (!mDay || !mName || !mIcon || !mCount || !mClaimableImage || !mNotYetImage || !mClaimedImage ||
        !mButton) {
        return false;
    }
    mDayFormat = mDay->text();
    mButton->setSwallowing(false);
    mButton->onTouch(
        [this](engine::Widget* sender, engine::TouchPhase phase) { onBtnClickCallBack(sender, phase); });
    return true;
}

void ActLoginItem::updateInfo(int day, bool claimed, bool reached, int giftId) {
    mDay->setText(formatText(mDayFormat, day));
    showState(claimed ? CLAIMED : reached ? CLAIMABLE : NOT_YET);
    showGift(giftId);
    if (claimed) endGuide();
}

void ActLoginItem::showState(eState state) {
    mButton->setVisible(state != CLAIMED);
    mButton->setTouchable(state == CLAIMABLE);
    mButton->setBright(state == CLAIMABLE);
    mClaimableImage->setVisible(state == CLAIMABLE);
    mNotYetImage->setVisible(state == NOT_YET);
    mClaimedImage->setVisible(state == CLAIMED);
}

void ActLoginItem::showGift(int giftId) {
    const Shown thing = mainThing(giftId);
    mIcon->setPicture(thing.icon);
    mCount->setText(std::to_string(thing.count));
    mName->setText(thing.name);
}

void ActLoginItem::onBtnClickCallBack(engine::Widget*, engine::TouchPhase phase) {
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    mPressed = phase == engine::TouchPhase::ended;
    if (mPressed) endGuide();
}

void ActLoginItem::onTouch() {
    if (!mPressed) return;
    mPressed = false;
    Singleton<ActControl>::Get()->sendGetActLogin();
}
