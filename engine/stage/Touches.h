#pragma once

#include <functional>

#include "engine/stage/Node.h"

namespace engine {

struct Touch {
    int id = 0;
    Vec2 position, start, previous;  // world space, which is the design space of the window
};

enum class TouchPhase { began, moved, ended, cancelled };

// Asked at its node's place in the drawn tree: what is drawn on top first, children before their parent;
// nothing below a hidden node is asked.
class TouchListener : public Object {
public:
    std::function<bool(const Touch&)> began;  // true claims the touch: the rest of it follows
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallow = false;  // claimed and swallowed: nobody below gets it. May change inside began.
};

// Fingers and their listeners. A claimed touch ends with "cancelled" when its node leaves the stage.
class Touches {
public:
    static Touches& get();

    void listen(Node* node, const Ptr<TouchListener>& listener);
    void removeListeners(Node* node);  // those registered for this one node
    void remove(TouchListener* listener);

    void dispatch(TouchPhase phase, int finger, Vec2 position);  // from the host, and from tests
    void cancel(Node* node);  // ends what the node and everything below it have claimed

private:
    Touches();
    struct State;
    State* state;
};

}  // namespace engine
