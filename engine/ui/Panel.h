#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// A plain holder with a size. An empty one hosts all dialogs.
class Panel : public Widget {
public:
    static Ptr<Panel> create();
    Panel();

protected:
    Ptr<Widget> cloneSelf() const override;
};

}  // namespace engine
