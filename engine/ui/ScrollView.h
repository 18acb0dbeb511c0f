#pragma once

#include "engine/ui/ScrollingView.h"

namespace engine {

// A window onto children that keep the places given to them; they lie in its container, which is given a
// size of its own.
class ScrollView : public ScrollingView {
public:
    static Ptr<ScrollView> create();

protected:
    Ptr<Widget> cloneSelf() const override;
};

}  // namespace engine
