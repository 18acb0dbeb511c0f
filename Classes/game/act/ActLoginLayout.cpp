/*
 * Shows the seven sign-in days as a horizontal table and scrolls it so that today's card is in
 * view. The table pulls its content: each reload makes it ask cellAt for cards, which are filled
 * from the proxy's last list and the gift table. Nothing of the list is kept here, so a refresh is
 * a reload followed by a new offset. Taps come back through cellTouched, which hands them to the
 * card in the cell.
 */
#include "game/act/ActLoginLayout.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/act/ActControl.h"
#include "game/act/ActLoginItem.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {

constexpr int days = 7;
constexpr engine::Size view = {930, 440}, cardSize = {250, 420};
constexpr engine::Vec2 cardPlace = {50, 10};
constexpr int cardTag = 10, guideAnchorTag = 9999;
constexpr int daysInView = 3;

const pelko::CSSevenDaySignListResp& list() {
    return Singleton<ActControl>::Get()->getActProxy()->getSevenDaySiginList();
}

}  // namespace

bool ActLoginLayout::init() {
    const auto root = engine::loadLayout("ui/ActLoginNode.csb");
    auto* const panel = engine::find<engine::Node>(root, "Panel_1");
    if (!panel) return false;
    add(root);
    mTable = engine::TableView::create(this, view);
    mTable->setHorizontal(true);
    mTable->setListener(this);
    mTable->setSwallowing(false);
    panel->add(mTable);
    mTable->reload();
    return true;
}

// A list of another day is no news: the answer to the new request comes back here.
void ActLoginLayout::updateInfo() {
    if (Singleton<ActControl>::Get()->isSendQueryActLogin()) return;
    mTable->reload();
    // The clamp happens on the unsigned value before the cast, so a nowday of 9 counts as day 7.
    const int today = static_cast<int>(std::min<uint32_t>(list().nowday(), days));
    if (today <= daysInView) return;
    // Cards that must leave on the left side. On day 5 that is 250 * (5 - 3) = 500, which puts
    // days 3 to 5 in view; up to day 3 nothing has to move.
    const float way = cardSize.width * static_cast<float>(today - daysInView);
    mTable->setOffset(mTable->offset() - engine::Vec2{way, 0});
}

engine::Size ActLoginLayout::cellSize(engine::TableView*, int) {
    return cardSize;
}

int ActLoginLayout::cellCount(engine::TableView*) {
    return days;
}

void ActLoginLayout::cellTouched(engine::TableView*, engine::TableCell* cell) {
    // The card is found by the tag that cellAt gave it when the cell was made.
    if (auto* const card = dynamic_cast<ActLoginItem*>(cell->findTag(cardTag))) card->onTouch();
}

engine::Ptr<engine::TableCell> ActLoginLayout::cellAt(engine::TableView* table, int index) {
    // Cells are recycled, so whatever a card shows must be set anew below, for a new card and a
    // used one alike.
    engine::Ptr<engine::TableCell> cell = table->takeFreeCell();
    if (!cell) {
        const auto made = ActLoginItem::create();
        if (!made) return nullptr;
        made->setPosition(cardPlace);
        cell = engine::TableCell::create();
        cell->add(made, 0, cardTag);
    }
    auto& card = *static_cast<ActLoginItem*>(cell->findTag(cardTag));
    // The first card comes by again with each reload, so the anchor is made once and after that
    // only moved.
    if (index == 0) placeGuideAnchor(card.getGuideNode());

    // A day that the list doesn't reach is as before any list: not open, with its usual gift.
    const int day = index + 1;
    const bool isListed = index < list().getlist_size();
    // isListed is tested first here and below, which keeps getlist(index) within the list: with 5
    // entries, index 5 is never read.
    const bool isNew = isListed && list().getlist(index).isnewgift();
    const ActLogin* const gifts = Singleton<TableManager>::Get()->getActLogin(day);
    // Without a table row for the day the gift id is 0. With one, the list's mark picks between
    // the newcomer's gift and the usual one.
    card.updateInfo(day, isListed && list().getlist(index).isget(),
                    isListed && list().nowday() >= static_cast<uint32_t>(day),
                    !gifts  ? 0
                    : isNew ? gifts->newbieGiftId
                            : gifts->giftId);
    return cell;
}

void ActLoginLayout::placeGuideAnchor(const engine::Node* button) {
    if (!mGuideAnchor) {
        mGuideAnchor = engine::Node::create();
        add(mGuideAnchor, 0, guideAnchorTag);
    }
    mGuideAnchor->setPosition(toWorld({0, 0}) + button->position());
}
