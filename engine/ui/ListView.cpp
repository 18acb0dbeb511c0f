/*
 * Places the items of a scrolling list one after another. Adding or removing items and setting the
 * direction, gap or size end in layOut, which sizes the container first and then positions the
 * items from its upper-left corner. Before drawing, visit compares the number of items with that
 * of the last layout and lays out again if they differ.
 */
#include "engine/ui/ListView.h"

#include <cmath>

namespace engine {

Ptr<ListView> ListView::create() {
    return make<ListView>();
}

ListView::ListView() = default;

void ListView::setHorizontal(bool horizontal) {
    this->horizontal = horizontal;
    layOut();
}

void ListView::setGap(float gap) {
    if (!std::isfinite(gap)) return;
    this->gap = gap;
    layOut();
}

// All items have the same drawing order, so that the container keeps them in the order of their adding.
void ListView::addChild(const Ptr<Node>& child, int, int tag) {
    ScrollingView::addChild(child, 0, tag);
    layOut();
}

void ListView::remove(Node* child, bool cleanUp) {
    ScrollingView::remove(child, cleanUp);
    layOut();
}

void ListView::removeAll(bool cleanUp) {
    ScrollingView::removeAll(cleanUp);
    layOut();
}

void ListView::setSize(Size size) {
    ScrollingView::setSize(size);
    layOut();
}

Node* ListView::item(int index) const {
    const std::vector<Ptr<Node>> items = container()->childrenInOrder();
    return index >= 0 && index < static_cast<int>(items.size()) ? items[index].get() : nullptr;
}

int ListView::indexOf(const Node* item) const {
    const std::vector<Ptr<Node>> items = container()->childrenInOrder();
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].get() == item) return static_cast<int>(i);
    }
    return -1;
}

void ListView::layOut() {
    const std::vector<Ptr<Node>> items = container()->childrenInOrder();
    laidOut = static_cast<int>(items.size());
    float length = items.empty() ? 0 : gap * (items.size() - 1);
    for (const Ptr<Node>& item : items) {
        const Size own = item->boundingBox().size;
        length += horizontal ? own.width : own.height;
    }
    // The container raises the 0 to the view's own size, and a short list to at least the view's
    // length. Hence the height is read back below instead of using length.
    container()->setSize(horizontal ? Size{length, 0} : Size{0, length});

    Vec2 corner = {0, container()->size().height};  // upper left of the next item
    for (const Ptr<Node>& item : items) {
        // At position 0 the box tells how far the item's edges lie from its position. With a box
        // from -50 to 50 across and its top at 20, a corner at (0, 300) puts the item at (50,
        // 280).
        item->setPosition(0, 0);
        const Rect box = item->boundingBox();
        item->setPosition(corner - Vec2{box.left(), box.top()});
        corner += horizontal ? Vec2{box.size.width + gap, 0} : Vec2{0, -box.size.height - gap};
    }
}

void ListView::visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) {
    if (laidOut != childCount()) layOut();  // an item has taken itself away
    ScrollingView::visit(painter, parentToWorld, parentOpacity);
}

Ptr<Widget> ListView::cloneSelf() const {
    const auto copy = ListView::create();
    // Both are set before copyScrolling, whose setSize lays out the copy with them.
    copy->gap = gap;
    copy->horizontal = horizontal;
    return copyScrolling(copy);
}

}  // namespace engine
