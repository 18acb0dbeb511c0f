#pragma once

#include "engine/stage/Node.h"
#include "engine/stage/Touches.h"

namespace engine {

// Escape stands for the phone's back key.
constexpr int backKey = 6;

// A full-window node. Its position is its lower-left corner whatever its anchor, which is only the pivot. Its
// size is (0, 0) until its own initialisation has run. Can take touches and keys, by default neither.
class Layer : public Node {
public:
    static Ptr<Layer> create();
    ~Layer() override;
    bool init() override;  // takes the window's size

    void setTouchable(bool touchable);  // one finger per call, not swallowed
    bool isTouchable() const { return touchListener != nullptr; }
    void setKeysEnabled(bool enabled) { keys = enabled; }
    bool areKeysEnabled() const { return keys; }

    virtual bool onTouchBegan(const Touch&) { return true; }
    virtual void onTouchMoved(const Touch&) {}
    virtual void onTouchEnded(const Touch&) {}
    virtual void onTouchCancelled(const Touch&) {}
    virtual void onKeyReleased(int /*key*/) {}

protected:
    Vec2 anchorOffset() const override { return {}; }
    Vec2 pivot() const override;

private:
    Ptr<TouchListener> touchListener;
    bool keys = false;
};

}  // namespace engine
