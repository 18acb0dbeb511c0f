/*
 * Runs the frames: frame() turns the clock into a time step, step() runs the updates in their
 * fixed order with the scene switch last, and draw() paints the scene and then the overlay. show()
 * only notes the scene in next, and step() makes the change, so no update sees its scene swapped
 * halfway. The queue filled by later() is the one member guarded by the lock.
 */
#include "engine/stage/Stage.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Touches.h"

namespace engine {

Stage& Stage::get() {
    // Made on first use and not deleted, so that code running while the program exits still finds
    // it.
    static Stage& stage = *new Stage;
    return stage;
}

void Stage::show(const Ptr<Scene>& scene) {
    if (!scene) return log("[warn]no scene to show");
    next = scene;
}

void Stage::setOverlay(const Ptr<Node>& node) {
    // The exchange comes first: while the old node's hooks run, overlay() already gives the new
    // one.
    if (const Ptr<Node> old = std::exchange(above, node)) {
        old->onLeaveBegins();
        old->onLeave();
        Touches::get().cancel(old);
    }
    if (!node) return;
    node->setOrder(1000);
    node->onEnter();
    node->onEnterFinished();
}

void Stage::frame() {
    const double now = Clock::running();
    // A clock that went back counts as a fresh start too: 10.0 then 10.5 gives 0.5 s, 10.0 then
    // 9.0 gives 1/60 s.
    const bool isFirst = lastFrame < 0 || now < lastFrame;
    const double seconds = isFirst ? frameInterval : now - lastFrame;
    lastFrame = now;
    step(static_cast<float>(seconds));
}

void Stage::step(float seconds) {
    if (stopped) return;
    runHandedOver();
    Scheduler::get().step(seconds);
    Actions::get().step(seconds);
    // By index, since an animator may register another one, which is then called in this same
    // frame.
    for (size_t i = 0; i < animators.size(); ++i) animators[i](seconds);
    switchScene();
}

void Stage::runHandedOver() {
    {
        // Only the swap is locked. The calls run outside the lock, so that they may use later()
        // themselves; what they add waits for the next frame.
        const std::lock_guard guard(lock);
        arrived.swap(handedOver);
    }
    for (const std::function<void()>& call : arrived) call();
    arrived.clear();
}

void Stage::switchScene() {
    if (!next) return;
    if (const Ptr<Scene> old = running) {  // its hooks may still ask for it
        old->onLeaveBegins();
        old->onLeave();
        Touches::get().cancel(old);
    }
    // The old scene is held until the new one has entered. next is emptied before that, so a
    // show() from the hooks of the new scene is kept for the following step.
    const Ptr<Scene> left = std::exchange(running, std::exchange(next, nullptr));
    const Ptr<Scene> entering = running;
    entering->onEnter();
    entering->onEnterFinished();
}

void Stage::draw(Painter& painter) {
    if (running) running->visit(painter, {}, 1);
    if (above) above->visit(painter, {}, 1);
}

void Stage::stopFrames() {
    stopped = true;
}

void Stage::startFrames() {
    stopped = false;
    // Otherwise the whole pause would arrive as one long step.
    lastFrame = -1;
}

void Stage::end() {
    ended = true;
}

void Stage::later(std::function<void()> call) {
    const std::lock_guard guard(lock);
    handedOver.push_back(std::move(call));
}

void Stage::afterActions(std::function<void(float)> step) {
    animators.push_back(std::move(step));
}

void Stage::keyReleased(int key) {
    std::vector<Ptr<Layer>> layers;  // lowest first
    // Gathers in drawing order: with children of order -1, 0 and 2 the node itself comes after the
    // first. partition_point needs the sorting just before it.
    const auto collect = [&layers](const auto& self, Node* node) -> void {
        if (!node || !node->visible) return;
        node->sortChildren();
        const auto isBehind = [](const Ptr<Node>& child) { return child->drawOrder < 0; };
        const auto front = std::partition_point(node->children.begin(), node->children.end(), isBehind);
        std::for_each(node->children.begin(), front, [&](const Ptr<Node>& child) { self(self, child); });
        auto* layer = dynamic_cast<Layer*>(node);
        if (layer && layer->areKeysEnabled()) layers.emplace_back(layer);
        std::for_each(front, node->children.end(), [&](const Ptr<Node>& child) { self(self, child); });
    };
    collect(collect, running.get());
    collect(collect, above.get());
    // The list holds its layers, so a handler may take one out of the tree without ending its life
    // during the walk.
    std::for_each(layers.rbegin(), layers.rend(),
                  [key](const Ptr<Layer>& layer) { layer->onKeyReleased(key); });
}

}  // namespace engine
