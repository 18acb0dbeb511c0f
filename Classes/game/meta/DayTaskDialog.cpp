/*
 * Shows the day's missions as a scrolling table for which the dialog itself is the source of rows.
 * It keeps no copy of the list: counts and rows are read from DayTaskControl whenever the table
 * asks. In return the control holds a pointer to the dialog and calls updateMissions after it has
 * changed or reordered the missions.
 */
#include "game/meta/DayTaskDialog.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/meta/DayTaskCell.h"
#include "game/meta/DayTaskControl.h"

namespace {

constexpr engine::Size viewSize{960, 460}, rowSize{950, 150};
// Finds the DayTaskCell again inside a reused table cell.
constexpr int rowTag = 10;

const std::vector<DayMission>& missions() {
    return Singleton<DayTaskControl>::Get()->getMissions();
}

}  // namespace

bool DayTaskDialog::init() {
    engine::Node* const root = loadUI("DayTaskNode.csb");
    auto* const centre = engine::find<engine::Node>(root, "mCenterNode");
    mTopShadow = engine::find<engine::Node>(root, "TopShaw");
    if (!centre || !mTopShadow) return false;
    mTopShadow->setVisible(false);
    mTable = engine::TableView::create(this, viewSize);
    mTable->setPosition(-viewSize.width / 2, -viewSize.height / 2);
    centre->add(mTable);
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    // Registered last, so an init that fails above never hands the control this dialog.
    Singleton<DayTaskControl>::Get()->setDialog(this);
    return true;
}

void DayTaskDialog::onShow() {
    ActionWindow::onShow();
    mTable->reload();
    scheduleUpdate();
}

void DayTaskDialog::updateMissions() {
    // Has to be read before the reload, so that the same place can be restored after it.
    const engine::Vec2 place = mTable->offset();
    mTable->reload();
    mTable->setOffset(place);
}

void DayTaskDialog::update(float) {
    // The offset at which the first row touches the upper edge. A container 1500 high gives 460 -
    // 1500 = -1040; an offset of -900 is above that, so rows are hidden and the shadow shows.
    const float atTop = viewSize.height - mTable->container()->size().height;
    mTopShadow->setVisible(mTable->offset().y > atTop);
}

void DayTaskDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name != "onBack") return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_BACK, false);
    setShow(false);
}

int DayTaskDialog::cellCount(engine::TableView*) {
    return static_cast<int>(missions().size());
}

engine::Size DayTaskDialog::cellSize(engine::TableView*, int) {
    return rowSize;
}

engine::Ptr<engine::TableCell> DayTaskDialog::cellAt(engine::TableView* table, int index) {
    engine::Ptr<engine::TableCell> cell = table->takeFreeCell();
    if (!cell) {
        cell = engine::TableCell::create();
        if (const auto row = DayTaskCell::create()) cell->add(row, 0, rowTag);
    }
    // Null if the row couldn't be created; the cell then stays blank but the table still gets one.
    if (auto* const row = dynamic_cast<DayTaskCell*>(cell->findTag(rowTag)))
        row->updateCell(missions()[index]);
    return cell;
}
