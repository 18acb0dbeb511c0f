/*
 * Leads each finger to the listeners that claimed it. dispatch() keeps the fingers that are down;
 * a new one goes to State::begin(), which asks the listeners of the drawn tree and notes a claim
 * for those that answer true, and later phases go to State::follow(), which tells the claims of
 * that finger. Any callback may remove listeners, nodes or claims, so the walks hold what they use
 * by Ptr and search the claims afresh after each call.
 */
#include "engine/stage/Touches.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "engine/stage/Stage.h"

namespace engine {

struct Touches::State {
    struct Claim {
        unsigned number;  // rising, so that a walk over the claims bears every change of them
        int finger;
        Ptr<TouchListener> listener;
    };
    std::unordered_map<const Node*, std::vector<Ptr<TouchListener>>> listeners;
    std::map<int, Touch> fingers;  // those that are down
    std::vector<Claim> claims;
    // Shared by touches and claims, and raised before use: the first number is 1, so follow() can
    // start above 0.
    unsigned numbers = 0;

    void collect(Node* node, std::vector<Ptr<TouchListener>>& found) const;
    static bool isShown(const Node* node);
    void begin(const Touch& touch);
    void follow(TouchPhase phase, const Touch& touch);
};

namespace {

void call(const std::function<void(const Touch&)>& function, const Touch& touch) {
    if (function) function(touch);
}

}  // namespace

Touches::Touches() : state(new State) {}

Touches& Touches::get() {
    static Touches& touches = *new Touches;
    return touches;
}

void Touches::listen(Node* node, const Ptr<TouchListener>& listener) {
    // Listening again at the same node changes nothing and keeps the place in the order; at
    // another node the listener moves there.
    if (!node || !listener || listener->node == node) return;
    remove(listener);
    listener->node = node;
    node->listensToTouches = true;
    state->listeners[node].push_back(listener);
}

void Touches::remove(TouchListener* listener) {
    if (!listener || !listener->node) return;
    // The list may have the last reference, and the listener is still needed for its claims below.
    const Ptr<TouchListener> held = listener;
    Node* node = std::exchange(listener->node, nullptr);
    std::vector<Ptr<TouchListener>>& all = state->listeners[node];
    std::erase(all, held);
    if (all.empty()) {
        state->listeners.erase(node);
        node->listensToTouches = false;
    }
    // Its claims go silently: a removed listener gets neither ended nor cancelled. It also means
    // that the listener of a claim has a node.
    std::erase_if(state->claims, [&](const State::Claim& claim) { return claim.listener == held; });
}

// Ends because remove() clears listensToTouches along with the last listener.
void Touches::removeListeners(Node* node) {
    while (node && node->listensToTouches) remove(state->listeners[node].back());
}

void Touches::cancel(Node* node) {
    const auto isBelow = [node](const State::Claim& claim) {  // in its own callback: see follow()
        return claim.listener->calls == 0 && claim.listener->node->isWithin(node);
    };
    // Starts over after each callback, which may have changed the claims. Each claim is erased
    // before its callback runs, so it is told once and the loop comes to an end.
    for (;;) {
        const auto found = std::find_if(state->claims.begin(), state->claims.end(), isBelow);
        if (found == state->claims.end()) return;
        const State::Claim claim = std::move(*found);
        state->claims.erase(found);
        const Ptr<Node> held = claim.listener->node;
        call(claim.listener->cancelled, Touch(state->fingers[claim.finger]));
    }
}

void Touches::dispatch(TouchPhase phase, int finger, Vec2 position) {
    const auto known = state->fingers.find(finger);
    if (phase == TouchPhase::began) {
        // A finger that begins twice without an end has its first touch cancelled, so that no
        // claim of it is left open.
        if (known != state->fingers.end()) dispatch(TouchPhase::cancelled, finger, known->second.position);
        const Touch touch = {finger, position, position, position, ++state->numbers};
        state->fingers[finger] = touch;
        return state->begin(touch);
    }
    // Moves and ends of a finger that is not known stop here, as after cancelAll() with the finger
    // still on the screen.
    if (known == state->fingers.end()) return;
    // A finger at (10, 10) that moves to (15, 10) gets previous (10, 10) and position (15, 10);
    // start stays as it was.
    known->second.previous = std::exchange(known->second.position, position);
    state->follow(phase, Touch(known->second));
    // Erased by its key, since the callbacks may have changed the map and left the iterator
    // invalid.
    if (phase != TouchPhase::moved) state->fingers.erase(finger);
}

void Touches::cancelAll() {
    while (!state->fingers.empty()) {
        // Copies, because dispatch() erases the entry that they come from.
        const auto [finger, touch] = *state->fingers.begin();
        dispatch(TouchPhase::cancelled, finger, touch.position);
    }
}

void Touches::State::begin(const Touch& touch) {
    std::vector<Ptr<TouchListener>> asked;
    if (Node* overlay = Stage::get().overlay()) collect(overlay, asked);
    if (Node* scene = Stage::get().scene()) collect(scene, asked);

    for (const Ptr<TouchListener>& listener : asked) {
        // This also passes over a listener removed meanwhile: its node is null, which isShown()
        // answers with false.
        if (!listener->began || !isShown(listener->node)) continue;  // one before may have changed everything
        const Ptr<Node> held = listener->node;
        // While calls is above 0, cancel() leaves the claims of this listener alone; whether its
        // node is still there is checked after the callback.
        ++listener->calls;
        const bool isClaimed = listener->began(touch);
        --listener->calls;
        if (!isClaimed) continue;
        // A node that left the tree in its own callback gets no claim, but its swallow still stops
        // the search.
        if (reach(listener->node)) claims.push_back({++numbers, touch.id, listener});
        if (listener->swallow) return;
    }
}

// Last drawn, first asked.
void Touches::State::collect(Node* node, std::vector<Ptr<TouchListener>>& found) const {
    // The reverse of the drawing order: children of order 0 and above from the last to the first,
    // then the node's own listeners as registered, then the children below 0. Orders -1, 0, 2 are
    // asked as 2, 0, the node, -1.
    if (!node->visible) return;
    node->sortChildren();
    size_t left = node->children.size();
    for (; left > 0 && node->children[left - 1]->drawOrder >= 0; --left) {
        collect(node->children[left - 1], found);
    }
    if (node->listensToTouches) {
        const std::vector<Ptr<TouchListener>>& own = listeners.at(node);
        found.insert(found.end(), own.begin(), own.end());
    }
    for (; left > 0; --left) collect(node->children[left - 1], found);
}

bool Touches::reach(const Node* node) {
    return node && (node->isWithin(Stage::get().scene()) || node->isWithin(Stage::get().overlay()));
}

bool Touches::State::isShown(const Node* node) {
    for (const Node* each = node; each; each = each->above) {
        if (!each->visible) return false;
    }
    return reach(node);
}

void Touches::State::follow(TouchPhase phase, const Touch& touch) {
    for (unsigned last = 0;;) {
        const auto claim = std::find_if(claims.begin(), claims.end(), [&](const Claim& each) {
            return each.number > last && each.finger == touch.id;
        });
        if (claim == claims.end()) return;
        last = claim->number;
        const Ptr<TouchListener> listener = claim->listener;
        const Ptr<Node> held = listener->node;
        // The last phase takes the claim away before the callback, so that a cancel() from inside
        // cannot report the same touch again.
        if (phase != TouchPhase::moved) claims.erase(claim);
        ++listener->calls;
        call(phase == TouchPhase::moved   ? listener->moved
             : phase == TouchPhase::ended ? listener->ended
                                          : listener->cancelled,
             touch);
        --listener->calls;
        // Gone in its own callback: the claim is dropped without a further call. A node that was
        // taken out and put back keeps it.
        if (!reach(listener->node)) {
            std::erase_if(claims, [last](const Claim& each) { return each.number == last; });
        }
    }
}

}  // namespace engine
