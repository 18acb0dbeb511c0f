/*
 * Feeds a table view with the achievements of one tab, as its source of cells and as its listener
 * for taps. The table asks for the count, the size and the cells. A cell carries one
 * AchieveRewardItem, found again by its tag, so a cell that the table gives back is refilled
 * rather than rebuilt. Rows and counts are read from the table manager at each call and not kept
 * here, so a change there shows only after updateInfo.
 */
#include "game/meta/AchieveLayout.h"

#include "game/app/shortcuts.h"
#include "game/meta/AchieveRewardItem.h"
#include "game/table/TableManager.h"

namespace {

constexpr engine::Size viewSize{761, 380};
constexpr int rowTag = 10;

}  // namespace

// Tab 0 stands for ACHIEVE_Claimable; the number of another tab is its category, so tab 2 asks for
// category 2.
int AchieveLayout::categoryOf(int tab) {
    return tab == 0 ? ACHIEVE_Claimable : tab;
}

bool AchieveLayout::init() {
    mTable = engine::TableView::create(this, viewSize);
    mTable->setListener(this);
    mTable->setPosition(0, 10);
    add(mTable);
    return true;
}

const AchievementAward* AchieveLayout::awardAt(int index) const {
    return tables().getAchievementAwardByID(categoryOf(mTab), index);
}

int AchieveLayout::indexOf(int achievementId) const {
    for (int index = 0; index < tables().getAchievementAwardCount(categoryOf(mTab)); ++index) {
        if (awardAt(index)->id == achievementId) return index;
    }
    return -1;
}

int AchieveLayout::cellCount(engine::TableView*) {
    return tables().getAchievementAwardCount(categoryOf(mTab));
}

engine::Size AchieveLayout::cellSize(engine::TableView*, int) {
    return {viewSize.width, rowHeight};
}

engine::Ptr<engine::TableCell> AchieveLayout::cellAt(engine::TableView* table, int index) {
    const engine::Ptr<engine::TableCell> free = table->takeFreeCell();
    if (!free) return createCell(index);
    fill(*free, index);
    return free;
}

engine::Ptr<engine::TableCell> AchieveLayout::createCell(int index) {
    const auto cell = engine::TableCell::create();
    // Without a row the cell stays empty, and fill and cellTouched pass over it.
    if (const auto row = AchieveRewardItem::create()) {
        row->setPosition(viewSize.width / 2, rowHeight / 2);
        cell->add(row, 0, rowTag);
    }
    fill(*cell, index);
    return cell;
}

void AchieveLayout::fill(engine::TableCell& cell, int index) const {
    auto* const row = dynamic_cast<AchieveRewardItem*>(cell.findTag(rowTag));
    const AchievementAward* const award = awardAt(index);
    if (row && award) row->updateInfo(*award, mTab == 0);
}

void AchieveLayout::cellTouched(engine::TableView*, engine::TableCell* cell) {
    if (auto* const row = dynamic_cast<AchieveRewardItem*>(cell->findTag(rowTag))) row->onTouch();
}
