#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/stage/Scene.h"

namespace engine {

class Painter;

constexpr Size designSize = {1280, 720};
constexpr float frameInterval = 1.0f / 60;

// The running scene, the overlay above it, and the order of a frame:
// touches and keys; what other threads handed over; updates and timers by priority; actions; skeletons and
// particles; scene switch; drawing.
class Stage {
public:
    static Stage& get();

    // Scenes switch after the updates of the frame and before its drawing; asked twice, the last one wins.
    // The old scene is not cleaned up, and destroyed only if nobody holds it.
    void show(const Ptr<Scene>& scene);
    Scene* scene() const { return running.get(); }                       // null before the first switch
    Scene* coming() const { return next ? next.get() : running.get(); }  // the one after the next switch

    // One node above every scene, unaffected by their changes, touched before them. Set once, at the start.
    void setOverlay(const Ptr<Node>& node);  // null at the end of the program
    Node* overlay() const { return above.get(); }

    // Device. Window and visible area are always the design size; the frame size is the screen as the host
    // reports it.
    Size windowSize() const { return designSize; }
    Size frameSize() const { return screen; }
    void setFrameSize(Size size) { screen = size; }

    // Frames. The host calls frame(); tests call step() and decide on the time themselves.
    void frame();                 // step() with the clock's time since the last frame; draw() follows
    void step(float seconds);     // everything but the drawing
    void draw(Painter& painter);  // scene and overlay
    void stopFrames();   // background: nothing happens until startFrames(); the host sees to the sound
    void startFrames();  // the first frame then counts as 1/60 s
    bool areFramesStopped() const { return stopped; }
    void end();  // from any callback; the host's loop leaves after the running frame
    bool hasEnded() const { return ended; }

    void later(std::function<void()> call);  // from any thread; runs in the next frame, in the order given

    // For skeletons, particles and the like: called in every frame after the actions, for good. Each kind
    // registers once, and looks after its own living ones; being hidden stops none of them.
    void afterActions(std::function<void(float seconds)> step);

    void keyReleased(int key);  // to the layers that take keys, topmost first

private:
    Stage() = default;
    void runHandedOver();
    void switchScene();

    Ptr<Scene> running, next;
    Ptr<Node> above;
    Size screen = designSize;
    double lastFrame = -1;  // below 0: the next frame counts as 1/60 s
    bool stopped = false, ended = false;
    std::mutex lock;
    std::vector<std::function<void()>> handedOver, arrived;
    std::deque<std::function<void(float)>> animators;  // stay in place when one more registers
};

}  // namespace engine
