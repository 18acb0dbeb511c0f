/*
 * Shared tools for the stage tests: nodes write what happens to them to a story, frames are
 * stepped by hand, and the story is compared and emptied. The stage is one for the whole program,
 * so these helpers drive the same one that the tests ask.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Touches.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

using Story = std::vector<std::string>;

// What has happened since the last look.
inline Story told(Story& story) {
    // Emptying it with the look lets a call whose result is dropped serve to skip lines that do
    // not matter.
    return std::exchange(story, {});
}

inline void frames(int count, float seconds = frameInterval) {
    // Steps with a given time instead of the clock's, so results do not depend on the speed of the
    // machine.
    for (int i = 0; i < count; ++i) Stage::get().step(seconds);
}

// A running scene with its first frame behind it.
inline Ptr<Scene> runningScene() {
    const Ptr<Scene> scene = Scene::create();
    Stage::get().show(scene);
    // Needed because show only takes effect at the end of a frame.
    frames(1);
    return scene;
}

// Tells its hooks to a story.
template <class Base = Node>
class Telling : public Base {
public:
    Telling(Story& story, std::string name) : story(story) { this->setName(std::move(name)); }
    ~Telling() override { tell("dies"); }
    void onEnter() override {
        // The base goes first and brings in the children, so they tell before their parent.
        Base::onEnter();
        tell("enters");
        // Called after telling, so what the hook changes appears behind this node's own line.
        if (entering) entering();
    }
    void onEnterFinished() override {
        Base::onEnterFinished();
        tell("has entered");
    }
    void onLeave() override {
        Base::onLeave();
        tell("leaves");
    }
    void cleanUp() override {
        Base::cleanUp();
        tell("is cleaned up");
        if (cleaning) cleaning();
    }
    void update(float) override { tell("updates"); }
    void tell(const std::string& what) { story.push_back(this->name() + " " + what); }

    Story& story;
    std::function<void()> entering, cleaning;
};
