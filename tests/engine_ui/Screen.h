/*
 * Gives each test a shown scene, a resource folder and a record of the log. The constructor
 * connects these to the engine's shared objects and plays one frame; after that, time passes only
 * when a test calls step() or run(), directly or through drag(). Touches go straight to the
 * dispatcher without a frame of their own.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "TestFolder.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/Texture.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Widget.h"

// A running scene, fingers on it, and resources of its own.
class Screen : public testing::Test {
protected:
    Screen() : scene(engine::Scene::create()) {
        engine::Files::setResourceRoot(directory);
        engine::setLogListener([this](const std::string& line) { logged.push_back(line); });
        engine::Stage::get().show(scene);
        step();
    }
    // The listener holds this, so it must be gone before the members are destroyed.
    ~Screen() override { engine::setLogListener(nullptr); }

    void file(const std::string& name, const std::string& text) const { folder.write(name, text); }

    // Registers an opaque white picture under the name, without a file. It takes four bytes per
    // pixel, so 40 x 20 needs 3200.
    static void picture(const std::string& name, int width, int height) {
        const std::vector<unsigned char> white(4u * width * height, 255);
        engine::Textures::get().add(name, engine::Image::create(width, height, white));
    }

    static void step(float seconds = engine::frameInterval) { engine::Stage::get().step(seconds); }
    // Plays whole frames, so the last one may reach past the given time.
    static void run(float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) step();
    }

    static void press(engine::Vec2 at, int finger = 0) { touch(engine::TouchPhase::began, at, finger); }
    static void move(engine::Vec2 to, int finger = 0) { touch(engine::TouchPhase::moved, to, finger); }
    static void lift(engine::Vec2 at, int finger = 0) { touch(engine::TouchPhase::ended, at, finger); }
    // Both touches fall into the same frame.
    static void tap(engine::Vec2 at) {
        press(at);
        lift(at);
    }
    static void drag(engine::Vec2 from, engine::Vec2 to) {  // slowly, so that nothing glides on
        press(from);
        // Ten equal moves with a frame after each: from 300 to 250 the finger goes by 5 at a time.
        for (int i = 1; i <= 10; ++i) {
            move(from + (to - from) * (i / 10.0f));
            step();
        }
        run(0.5f);
        lift(to);
        run(0.1f);
    }

    // Puts a widget on the scene, by its middle.
    template <class T>
    engine::Ptr<T> place(const engine::Ptr<T>& widget, engine::Vec2 at, engine::Size size = {100, 100}) {
        // Fixtures call this from their initialiser lists; the scene exists by then, as the base
        // class is built first.
        widget->setSize(size);
        widget->setPosition(at);
        scene->add(widget);
        return widget;
    }

    // Writes down what a widget tells: 0 to 3 for the phases of a touch, c for a click.
    void follow(const engine::Ptr<engine::Widget>& widget, std::string& events) {
        // The string is held by reference and must outlive the callbacks. A plain tap reads "02c",
        // and a touch taken away by scrolling ends in 3.
        widget->onTouch([&events](engine::Widget*, engine::TouchPhase phase) {
            events += static_cast<char>('0' + static_cast<int>(phase));
        });
        widget->onClick([&events](engine::Widget*) { events += 'c'; });
    }

    engine::Ptr<engine::Scene> scene;
    const TestFolder folder;
    // Refers into folder and so has to be declared after it.
    const std::string& directory = folder.path;
    std::vector<std::string> logged;

private:
    static void touch(engine::TouchPhase phase, engine::Vec2 at, int finger) {
        engine::Touches::get().dispatch(phase, finger, at);
    }
};
