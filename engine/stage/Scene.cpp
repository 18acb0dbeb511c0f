/*
 * Makes a root node of the window's size and lets its user hang functions on the four steps of
 * entering and leaving.
 */
#include "engine/stage/Scene.h"

#include "engine/stage/Stage.h"

namespace engine {

namespace {

void call(const std::function<void()>& hook) {
    if (const auto own = hook) own();  // a hook may replace itself
}

}  // namespace

Ptr<Scene> Scene::create() {
    return make<Scene>();
}

bool Scene::init() {
    setSize(Stage::get().windowSize());
    return Node::init();
}

void Scene::onEnter() {
    // The base comes first, so that the hook finds the children already told.
    Node::onEnter();
    call(entered);
}

void Scene::onEnterFinished() {
    Node::onEnterFinished();
    call(enterFinished);
}

void Scene::onLeaveBegins() {
    Node::onLeaveBegins();
    call(leaveBegins);
}

void Scene::onLeave() {
    Node::onLeave();
    call(left);
}

}  // namespace engine
