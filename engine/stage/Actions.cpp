#include "engine/stage/Actions.h"

#include "engine/core/Log.h"
#include "engine/stage/Scheduler.h"

namespace engine {

Ptr<Action> Action::reverse() const {
    return nullptr;
}

struct Actions::State {
    struct Running {
        Node* node;  // null: over, swept out by the next step
        Ptr<Action> action;
        bool justStarted = false;
        bool held = false;  // by pauseAll()
    };
    std::vector<Running> list;  // in the order of starting
    Action* stepped = nullptr;
    bool stopped = false;  // the one that is being stepped
    bool someOver = false;
};

Actions::Actions() : state(new State) {}

Actions& Actions::get() {
    static Actions& actions = *new Actions;
    return actions;
}

void Actions::run(Node* node, const Ptr<Action>& action) {
    if (!node || !action) return log("no action, or no node, to run");
    const Ptr<Node> keep = node;
    const Ptr<Action> own = action->node() ? action->copy() : action;  // one object runs on one node
    state->list.push_back({node, own, Scheduler::get().isStepping()});
    ++node->runningActions;
    own->start(node);
}

// Callbacks die with their action, and with them perhaps the last holder of something that stops actions too:
// the list is in order before each of them goes.
void Actions::stopAll(Node* node) {
    for (size_t i = 0; node->runningActions > 0 && i < state->list.size(); ++i) {
        if (state->list[i].node != node) continue;
        state->list[i].node = nullptr;
        state->someOver = true;
        --node->runningActions;
        const Ptr<Action> over = std::move(state->list[i].action);
        if (over.get() == state->stepped) state->stopped = true;
    }
}

int Actions::count(const Node* node) const {
    return node->runningActions;
}
bool Actions::isStopped() const {
    return state->stopped;
}

std::vector<Ptr<Node>> Actions::pauseAll() {
    std::vector<Ptr<Node>> nodes;
    for (State::Running& running : state->list) {
        if (!running.node || running.held || !running.node->isActive()) continue;
        running.held = true;
        if (!running.node->actionsHeld) nodes.emplace_back(running.node);
        running.node->actionsHeld = true;
    }
    return nodes;
}

void Actions::resume(const std::vector<Ptr<Node>>& nodes) {
    for (const Ptr<Node>& node : nodes) resume(node);
}

void Actions::resume(Node* node) {
    if (!node || !node->actionsHeld) return;
    node->actionsHeld = false;
    for (State::Running& running : state->list) {
        if (running.node == node) running.held = false;
    }
}

void Actions::step(float seconds) {
    const size_t count = state->list.size();  // what starts from here on begins in the next frame
    for (size_t i = 0; i < count; ++i) {
        State::Running& running = state->list[i];
        if (!running.node || running.held || !running.node->isActive()) continue;

        const Ptr<Node> node = running.node;
        const Ptr<Action> action = running.action;
        const float time = running.justStarted ? 0 : seconds;
        running.justStarted = false;
        state->stepped = action.get();
        state->stopped = false;
        const bool isOver = action->step(time) >= 0;
        state->stepped = nullptr;

        if (!isOver || state->stopped) continue;
        state->list[i].node = nullptr;  // the list may have moved
        state->list[i].action = nullptr;
        state->someOver = true;
        --node->runningActions;
    }
    state->stopped = false;
    if (std::exchange(state->someOver, false)) {
        std::erase_if(state->list, [](const State::Running& running) { return !running.node; });
    }
}

}  // namespace engine
