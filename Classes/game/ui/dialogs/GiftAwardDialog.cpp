/*
 * Fills a window with a row of icons and counts for things the player has been given. Both static
 * openers that show an award take the same path: get the window, empty it, push an item for each
 * entry, then show it. A push goes into the list and into mAward, and the OK button hands that map
 * to the text tip. Emptying must come before the pushes, or the entries of an earlier showing
 * would mix with the new ones.
 */
#include "game/ui/dialogs/GiftAwardDialog.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"
#include "game/table/eItem.h"

namespace {

constexpr float gap = 130;

// Null if the window cannot be created or is of another type, so the callers test it.
GiftAwardDialog* dialog() {
    return dynamic_cast<GiftAwardDialog*>(Window::Create("GiftAwardNode.csb"));
}

}  // namespace

std::string GiftAwardDialog::iconOf(int itemId) {
    // The prop table is asked first, so its row wins over the fixed pictures below.
    if (const PropInfo* const prop = Singleton<TableManager>::Get()->getPropInfoById(itemId))
        return prop->icon;
    switch (itemId) {
        case ITEM_DIAMONDS:
            return "ui/general/general_diamonds.png";
        case ITEM_POWER:
            return "ui/general/general_Energy.png";
        case ITEM_ENERGY:
            return "ui/general/general_vigour.png";
        default:
            return "";
    }
}

bool GiftAwardDialog::init() {
    engine::Node* const root = loadUI("ui/GiftAwardNode.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    if (engine::Node* const second = root->findName("Button_2")) second->setVisible(false);
    mList = engine::findBelow<engine::ListView>(root, "ListView_1");
    if (!mList) return false;
    mList->setGap(gap);
    // Must be read here: showAllInTheMiddle() overwrites the list's width, while the scale needs
    // the original one.
    mRoom = mList->size().width;
    return true;
}

void GiftAwardDialog::showDialogByGiftId(int giftId) {
    const GiftAward* const gift = Singleton<TableManager>::Get()->getGiftAward(giftId);
    GiftAwardDialog* const shown = gift ? dialog() : nullptr;
    if (!shown) return;
    shown->removeAllItems();
    for (const auto& [itemId, count] : {std::pair(ITEM_DIAMONDS, gift->diamond),
                                        {ITEM_ENERGY, gift->pvpPower},
                                        {ITEM_POWER, gift->pvePower}}) {
        if (count > 0) shown->pushBackItem(itemId, count);
    }
    for (const auto& [propId, count] : gift->items) shown->pushBackItem(propId, count);
    shown->setShow(true);
}

void GiftAwardDialog::showDialogByAward(const std::map<int32_t, int32_t>& award) {
    GiftAwardDialog* const shown = dialog();
    if (!shown) return;
    shown->removeAllItems();
    for (const auto& [itemId, count] : award) shown->pushBackItem(itemId, count);
    shown->setShow(true);
}

void GiftAwardDialog::tellRefusal() {
    if (Singleton<NetManager>::Get()->isAnsweredAgain()) return;  // a quick second tap: the first one got it
    constexpr int textOver = 842;
    showTextTip(Singleton<TableManager>::Get()->getText(textOver));
}

// The item has no size: the list's gap alone keeps them apart.
void GiftAwardDialog::pushBackItem(int itemId, int count) {
    mAward.emplace(itemId, count);
    const auto item = engine::Widget::create();
    if (const auto cell = engine::loadLayout("ui/ItemNode.csb")) {
        // Half a gap, 65, puts the cell's origin in the middle of its 130 wide slot.
        cell->setPosition(gap / 2, 0);
        cell->setScale(0.7f);
        if (auto* icon = engine::find<engine::Picture>(cell, "Image_2")) icon->setPicture(iconOf(itemId));
        if (auto* number = engine::find<engine::Text>(cell, "Text_1")) number->setText(std::to_string(count));
        item->add(cell);
    }
    mList->append(item);
    showAllInTheMiddle();
}

void GiftAwardDialog::showAllInTheMiddle() {
    const float width = gap * static_cast<float>(mList->itemCount());
    mList->setWidth(width);
    // Shrinks the row only if it is too wide: with room for 520, five items take 650 and get scale
    // 0.8, three take 390 and stay at 1. The caller has just appended an item, so width is not
    // zero.
    mList->setScale(std::min(1.0f, mRoom / width));
}

void GiftAwardDialog::removeAllItems() {
    mList->removeAll();
    mAward.clear();
}

void GiftAwardDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose" || name == "onOk") setShow(false);
    if (name == "onOk") showTextTip(mAward);
}
