#pragma once

#include <vector>

#include "engine/ui/Widget.h"

namespace engine {

// Items in order, each with its own size, downwards or to the right. Scrolls by finger; items get their own
// touches, and a drag that scrolls cancels the press on the widget below the finger.
class ListView : public Widget {
public:
    static Ptr<ListView> create();
    ListView();
    void setHorizontal(bool horizontal);
    void append(const Ptr<Widget>& item);  // also off stage
    void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }
    void touched(TouchPhase phase, const Touch& touch) override;

private:
    void layOut();
    std::vector<Ptr<Widget>> items;
    Ptr<Node> container;
    bool horizontal = false;
};

}  // namespace engine
