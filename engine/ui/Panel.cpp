/*
 * Makes panels; a copy is a new one, with nothing of its own to carry over.
 */
#include "engine/ui/Panel.h"

namespace engine {

Ptr<Panel> Panel::create() {
    return make<Panel>();
}

Panel::Panel() = default;

Ptr<Widget> Panel::cloneSelf() const {
    return Panel::create();
}

}  // namespace engine
