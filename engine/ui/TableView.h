#pragma once

#include <map>
#include <vector>

#include "engine/ui/ScrollingView.h"

namespace engine {

class TableView;

// A row of a table. Its content stands in it from its lower-left corner.
class TableCell : public Node {
public:
    static Ptr<TableCell> create();
    int index() const { return place; }  // -1 before its first showing

private:
    friend class TableView;
    int place = -1;
};

// Where a table gets its cells from. Looked at only, and asked in reload() and while the table scrolls.
class TableSource {
public:
    virtual ~TableSource() = default;
    virtual int cellCount(TableView* table) = 0;
    virtual Size cellSize(TableView* table, int index) = 0;
    virtual Ptr<TableCell> cellAt(TableView* table, int index) = 0;  // a free one filled anew, or a new one
};

class TableListener {
public:
    virtual ~TableListener() = default;
    virtual void cellTouched(TableView* table, TableCell* cell) = 0;  // a tap, not a drag
};

// Many cells of which only those in view exist; what scrolls out is used again. From the top down, or to the
// right. Like a layer, it lies with its lower-left corner on its position, whatever its anchor.
class TableView : public ScrollingView {
public:
    static Ptr<TableView> create(TableSource* source, Size size);
    TableView(TableSource* source, Size size);
    void setListener(TableListener* listener) { this->listener = listener; }
    void setHorizontal(bool horizontal) { this->horizontal = horizontal; }  // before the first reload()

    void reload();  // asks for everything anew and returns to the start

    Ptr<TableCell> takeFreeCell();     // null when there is none
    TableCell* cell(int index) const;  // null when it isn't shown
    void removeCell(int index);        // also when it has left the table by itself

    // Vertical: view height - content height at the top, also when the rows don't fill the view, 0 at the
    // bottom; horizontal: 0 at the start, below it after. May be set beyond the ends.
    Vec2 offset() const { return container()->position() + Vec2{0, belowRows()}; }
    void setOffset(Vec2 offset) { jumpTo(offset - Vec2{0, belowRows()}); }

protected:
    Ptr<Widget> cloneSelf() const override;
    std::vector<Ptr<Node>> childrenToClone() const override { return {}; }
    Vec2 anchorOffset() const override { return {}; }
    Vec2 pivot() const override { return Widget::anchorOffset(); }
    void touched(TouchPhase phase, const Touch& touch) override;
    void contentMoved() override;

private:
    float belowRows() const;  // what few rows leave free of the container, which always fills the view
    float length(Size size) const { return horizontal ? size.width : size.height; }
    void show(int index);
    void free(const Ptr<TableCell>& cell);

    TableSource* source;
    TableListener* listener = nullptr;
    std::vector<float> starts;  // of each cell from the first one's, and the end of the last
    std::map<int, Ptr<TableCell>> shown;
    std::vector<Ptr<TableCell>> unused;
    bool horizontal = false;
};

}  // namespace engine
