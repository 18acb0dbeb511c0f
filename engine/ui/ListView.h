#pragma once

#include "engine/ui/ScrollingView.h"

namespace engine {

// Items in order, each with its own size, downwards or to the right. Scrolls by finger; items get their own
// touches, and a drag that scrolls cancels the press on the widget below the finger.
class ListView : public ScrollingView {
public:
    static Ptr<ListView> create();
    ListView();
    void setHorizontal(bool horizontal);
    void setGap(float gap);                                         // between two items
    void append(const Ptr<Widget>& item) { add(Ptr<Node>(item)); }  // also off stage
    void layOut();  // to be called after an item has changed its size

    int itemCount() const { return childCount(); }
    Node* item(int index) const;          // null when there is none
    int indexOf(const Node* item) const;  // -1 when it isn't in the list

    // Whatever is added as a child is an item.
    void addChild(const Ptr<Node>& child, int order, int tag) override;
    void remove(Node* child, bool cleanUp = true) override;
    void removeAll(bool cleanUp = true) override;
    void setSize(Size size) override;
    void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    float gap = 0;
    int laidOut = 0;  // so many items
    bool horizontal = false;
};

}  // namespace engine
