/*
 * Makes scroll views and copies them with copyScrolling alone, as they add no state.
 */
#include "engine/ui/ScrollView.h"

namespace engine {

Ptr<ScrollView> ScrollView::create() {
    return make<ScrollView>();
}

Ptr<Widget> ScrollView::cloneSelf() const {
    return copyScrolling(ScrollView::create());
}

}  // namespace engine
