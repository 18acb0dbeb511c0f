#pragma once

#include <functional>

#include "engine/stage/Node.h"

namespace engine {

struct Touch {
    int id = 0;
    Vec2 position, start, previous;  // world space, which is the design space of the window
    unsigned number = 0;             // no other touch has the same
};

enum class TouchPhase { began, moved, ended, cancelled };

// Asked at its node's place in the drawn tree: what is drawn on top first, children before their parent;
// nothing below a hidden node is asked.
class TouchListener : public Object {
public:
    std::function<bool(const Touch&)> began;  // true claims the touch: the rest of it follows
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallow = false;  // claimed and swallowed: nobody below gets it. May change inside began.

private:
    friend class Touches;
    Node* node = nullptr;  // the one that it is registered for
    int calls = 0;         // of its functions that are running
};

// Fingers and their listeners. A claimed touch ends with "cancelled" when its node is taken out of the tree
// or its scene leaves; a node that goes in its own callback hears nothing more, unless it is back at its end.
class Touches {
public:
    static Touches& get();

    void listen(Node* node, const Ptr<TouchListener>& listener);  // until removed, or the node dies
    void removeListeners(Node* node);                             // those registered for this one node
    void remove(TouchListener* listener);

    void dispatch(TouchPhase phase, int finger, Vec2 position);  // from the host, and from tests
    void cancel(Node* node);              // ends what the node and everything below it have claimed
    void cancelAll();                     // every finger: what they do from here on is not for us
    static bool reach(const Node* node);  // whether it is in the tree of the scene or the overlay

private:
    Touches();
    struct State;
    State* state;
};

}  // namespace engine
