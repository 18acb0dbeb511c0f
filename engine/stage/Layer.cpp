/*
 * Sizes a node to the window and passes touches on to its virtual handlers through a listener,
 * which exists just while the layer is touchable.
 */
#include "engine/stage/Layer.h"

#include "engine/stage/Stage.h"

namespace engine {

Ptr<Layer> Layer::create() {
    return make<Layer>();
}
Layer::~Layer() = default;

bool Layer::init() {
    setSize(Stage::get().windowSize());
    return Node::init();
}

void Layer::setTouchable(bool touchable) {
    if (touchable == isTouchable()) return;
    if (!touchable) {
        Touches::get().remove(touchListener);
        touchListener = nullptr;
        return;
    }
    touchListener = make<TouchListener>();
    touchListener->began = [this](const Touch& touch) { return onTouchBegan(touch); };
    touchListener->moved = [this](const Touch& touch) { onTouchMoved(touch); };
    touchListener->ended = [this](const Touch& touch) { onTouchEnded(touch); };
    touchListener->cancelled = [this](const Touch& touch) { onTouchCancelled(touch); };
    Touches::get().listen(this, touchListener);
}

Vec2 Layer::pivot() const {
    // The base is named because the layer's own override answers zero, which would make it turn
    // about its corner.
    return Node::anchorOffset();
}

}  // namespace engine
