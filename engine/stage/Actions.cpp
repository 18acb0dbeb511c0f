/*
 * Keeps every running action in one list in starting order, and also links the actions of each
 * node backwards from its lastAction. run() enters an action in both, step() advances the list
 * once a frame, and end() takes an action out of both. Callbacks may start or end actions in the
 * middle of a step, so an ended one leaves a null in the list until sweep() closes the gaps.
 */
#include "engine/stage/Actions.h"

#include "engine/core/Log.h"
#include "engine/stage/Scheduler.h"

namespace engine {

Ptr<Action> Action::reverse() const {
    return nullptr;
}

struct Actions::State {
    std::vector<Ptr<Action>> list;  // in the order of starting; null: over, swept out after the step
    const Action* stepped = nullptr;
    bool stopped = false;  // the one that is being stepped
    bool someOver = false;

    // Callbacks die with their action, and with them perhaps the last holder of something that ends actions
    // too: all is in order before.
    void end(Action& action) {
        (action.after ? action.after->before : action.target->lastAction) = action.before;
        if (action.before) action.before->after = action.after;
        someOver = true;
        if (&action == stepped) stopped = true;
        // The slot is emptied but not erased, so the places of the others and the index in step()
        // stay right.
        const Ptr<Action> over = std::move(list[action.place]);
    }

    // Keeps the order and renews the places: of A, null, B, the last moves from place 2 to 1.
    void sweep() {
        size_t count = 0;
        for (Ptr<Action>& action : list) {
            if (!action) continue;
            action->place = count;
            std::swap(list[count++], action);
        }
        list.resize(count);
    }
};

Actions::Actions() : state(new State) {}

Actions& Actions::get() {
    static Actions& actions = *new Actions;
    return actions;
}

void Actions::run(Node* node, const Ptr<Action>& action) {
    if (!node || !action) return log("[warn]no action, or no node, to run");
    const Ptr<Node> keep = node;
    // An action that has been started keeps its node even when it is over, so running it again
    // makes a copy.
    const Ptr<Action> own = action->node() ? action->copy() : action;  // one object runs on one node
    own->before = std::exchange(node->lastAction, own.get());
    if (own->before) own->before->after = own;
    own->place = state->list.size();
    // Its first step then gets 0 seconds, because the time of this frame passed before it was
    // started.
    own->justStarted = Scheduler::get().isStepping();
    state->list.push_back(own);
    own->start(node);
}

void Actions::stopAll(Node* node) {
    while (node->lastAction) state->end(*node->lastAction);
}

int Actions::count(const Node* node) const {
    int count = 0;
    for (const Action* each = node->lastAction; each; each = each->before) ++count;
    return count;
}
bool Actions::isStopped() const {
    return state->stopped;
}

std::vector<Ptr<Node>> Actions::pauseAll(const Node* tree) {
    std::vector<Ptr<Node>> nodes;
    for (const Ptr<Action>& action : state->list) {
        if (!action || action->held || !action->target->isActive()) continue;
        if (tree && !action->target->isWithin(tree)) continue;
        action->held = true;
        // A node is listed once however many actions it has, and not at all if an earlier pause
        // still holds it.
        if (!action->target->actionsHeld) nodes.emplace_back(action->target);
        action->target->actionsHeld = true;
    }
    return nodes;
}

void Actions::resume(const std::vector<Ptr<Node>>& nodes) {
    for (const Ptr<Node>& node : nodes) resume(node);
}

void Actions::resume(Node* node) {
    if (!node || !node->actionsHeld) return;
    node->actionsHeld = false;
    for (Action* each = node->lastAction; each; each = each->before) each->held = false;
}

void Actions::step(float seconds) {
    const size_t count = state->list.size();  // what starts from here on begins in the next frame
    for (size_t i = 0; i < count; ++i) {
        // Held here, because a callback may end the action while its step() is still running. The
        // index is used because run() may grow the list.
        const Ptr<Action> action = state->list[i];
        if (!action || action->held || !action->target->isActive()) continue;

        const Ptr<Node> node = action->target;
        state->stepped = action.get();
        state->stopped = false;
        const bool isOver = action->step(std::exchange(action->justStarted, false) ? 0 : seconds) >= 0;
        state->stepped = nullptr;
        // If it was stopped meanwhile, end() has already unlinked it and must not do so twice.
        if (isOver && !state->stopped) state->end(*action);
    }
    state->stopped = false;
    if (std::exchange(state->someOver, false)) state->sweep();
}

}  // namespace engine
