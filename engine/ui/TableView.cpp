/*
 * Keeps cells only for the part of a long list that is in view. reload measures all cells once
 * into starts and jumps to the beginning; from then on each move of the container reaches
 * contentMoved, which looks up the visible range in starts, frees the cells outside it and asks
 * the source for the missing ones. Freed cells wait in unused until the source takes them. Sizes
 * or counts that change later need another reload.
 */
#include "engine/ui/TableView.h"

#include <algorithm>
#include <cmath>

namespace engine {

Ptr<TableCell> TableCell::create() {
    return make<TableCell>();
}

Ptr<TableView> TableView::create(TableSource* source, Size size) {
    return make<TableView>(source, size);
}

TableView::TableView(TableSource* source, Size size) : source(source) {
    setSize(size);
}

void TableView::reload() {
    while (!shown.empty()) removeCell(shown.begin()->first);
    // Cells of 40, 50 and 60 give 0, 40, 90, 150: one entry more than there are cells.
    starts = {0};
    const int count = source ? source->cellCount(this) : 0;
    for (int i = 0; i < count; ++i) {
        const float own = length(source->cellSize(this, i));
        starts.push_back(starts.back() + (own > 0 && std::isfinite(own) ? own : 0));
    }
    container()->setSize(horizontal ? Size{starts.back(), 0} : Size{0, starts.back()});
    jumpTo({0, furthest().y});
}

float TableView::belowRows() const {
    return horizontal || starts.empty() ? 0 : container()->size().height - starts.back();
}

// Cells come and go with the part of the container that is in view.
void TableView::contentMoved() {
    // Without a cell there is at most one entry, and last below would lie before the beginning.
    if (starts.size() < 2) return;
    const Vec2 place = container()->position();
    // The distance scrolled from the first cell: place.y equals furthest().y at the top and rises
    // from there.
    const float from = horizontal ? -place.x : place.y - furthest().y, to = from + length(size());
    const auto begin = starts.begin(), last = starts.end() - 2;
    // With starts 0, 40, 90, 150 and a view from 45 to 100, first is 1 and end is 2. A cell that
    // begins exactly at the far edge stays out.
    const int first = std::max<int>(std::upper_bound(begin, last + 1, from) - begin - 1, 0);
    const int end = std::lower_bound(begin, last + 1, to) - begin - 1;

    // Collected first, because removeCell erases from shown. Removing before showing lets the
    // source fill the cells that have just become free.
    std::vector<int> gone;
    for (const auto& [index, cell] : shown) {
        if (index < first || index > end) gone.push_back(index);
    }
    for (const int index : gone) removeCell(index);
    for (int i = first; i <= end; ++i) {
        if (!shown.contains(i)) show(i);
    }
}

void TableView::show(int index) {
    const Ptr<TableCell> cell = source->cellAt(this, index);
    if (!cell) return;
    const Size own = source->cellSize(this, index);
    cell->place = index;
    cell->setSize(own);
    // Rows hang from the container's upper edge, and the position is their lower one: in a height
    // of 150, a first row of 40 lies at 110.
    cell->setPosition(horizontal ? Vec2{starts[index], 0}
                                 : Vec2{0, container()->size().height - starts[index + 1]});
    shown[index] = cell;
    container()->add(cell);
}

Ptr<TableCell> TableView::takeFreeCell() {
    if (unused.empty()) return nullptr;
    const Ptr<TableCell> cell = unused.back();
    unused.pop_back();
    return cell;
}

TableCell* TableView::cell(int index) const {
    const auto found = shown.find(index);
    return found == shown.end() ? nullptr : found->second.get();
}

void TableView::removeCell(int index) {
    const auto found = shown.find(index);
    if (found == shown.end()) return;
    const Ptr<TableCell> cell = std::move(found->second);
    shown.erase(found);
    free(cell);
}

// Its own actions end, those of its content wait. A source that never takes a free cell must not pile them
// up.
void TableView::free(const Ptr<TableCell>& cell) {
    constexpr size_t most = 16;
    cell->stopActions();
    if (cell->parent() == container()) container()->remove(cell, false);
    if (unused.size() < most) unused.push_back(cell);
}

// A thumb slips: whatever begins and ends on one cell is a tap.
void TableView::touched(TouchPhase phase, const Touch& touch) {
    if (phase != TouchPhase::ended || !listener) return;
    const Vec2 start = container()->fromWorld(touch.start), end = container()->fromWorld(touch.position);
    for (const auto& [index, cell] : shown) {
        const Rect area = cell->boundingBox();
        if (cell->parent() != container() || !area.contains(start) || !area.contains(end)) continue;
        // The listener may reload the table, so the cell is held and the loop isn't continued
        // after the call.
        const Ptr<TableCell> held = cell;
        return listener->cellTouched(this, held);
    }
}

Ptr<Widget> TableView::cloneSelf() const {
    const auto copy = TableView::create(source, size());
    copy->horizontal = horizontal;
    return copy;
}

}  // namespace engine
