#pragma once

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
    Scene* scene() const { return running.get(); }  // null before the first switch

    // One node above every scene, unaffected by their changes, touched before them. Set once, at the start.
    void setOverlay(const Ptr<Node>& node);
    Node* overlay() const { return above.get(); }

    // Device. Window and visible area are always the design size; the frame size is the screen as the host
    // reports it.
    Size windowSize() const { return designSize; }
    Size frameSize() const { return screen; }
    void setFrameSize(Size size) { screen = size; }

    // Frames. The host calls frame(); tests call step() and decide on the time themselves.
    void frame();              // with the clock's time since the last frame
    void step(float seconds);  // everything but the drawing
    void draw(Painter& painter);
    void stopFrames();   // background: no updates, no sound, until startFrames()
    void startFrames();  // the first frame then counts as 1/60 s
    bool areFramesStopped() const { return stopped; }
    void end();  // from any callback; the host's loop leaves after the running frame
    bool hasEnded() const { return ended; }

    void later(std::function<void()> call);  // from any thread; runs in the next frame, in the order given

    // Skeletons, particles and the like step after the actions while they are on stage or not (hidden ones
    // too).
    void keyReleased(int key);  // to the layers that take keys, topmost first

private:
    Stage() = default;
    void switchScene();

    Ptr<Scene> running, next;
    Ptr<Node> above;
    Size screen = designSize;
    double lastFrame = 0;  // 0: the next frame counts as 1/60 s
    bool stopped = false, ended = false;
    std::mutex lock;
    std::vector<std::function<void()>> handedOver;
    std::vector<std::function<void(float)>> animators;
};

}  // namespace engine
