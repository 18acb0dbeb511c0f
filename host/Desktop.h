#pragma once

#include <memory>

#include "engine/stage/Application.h"
#include "host/DesktopWindow.h"
#include "host/JavaSide.h"
#include "host/Options.h"
#include "host/TouchScript.h"

union SDL_Event;

// Runs an application object in a window: launch, frames, touches, keys, background, end.
class Desktop {
public:
    Desktop(engine::Application& application, JavaSide& javaSide, const Options& options)
        : application(application), javaSide(javaSide), options(options) {}

    bool open();  // false: no window, or a wrong script of touches
    bool launch() { return application.launched(); }
    bool play();  // to the end; false: a touch couldn't be done, or the last frame's picture not be written

private:
    bool isOver(int frames) const;
    bool frame();  // false: a touch couldn't be done
    void noticeSleep();
    void waitForNextFrame();
    bool savePicture(const std::string& file);
    void handle(const SDL_Event& event);
    void touch(engine::TouchPhase phase, int finger, float windowX, float windowY);
    void dropTouches();
    void setInBackground(bool away);

    engine::Application& application;
    JavaSide& javaSide;
    const Options& options;
    std::unique_ptr<DesktopWindow> window;
    TouchScript touches{[this](const std::string& file) { return savePicture(file); }, options.speed};
    double start = 0;      // seconds, as the stage counts them
    double nextFrame = 0;  // when it is due, in SDL's seconds
    double lastFrame = 0;  // when its updates ended
    bool mouseIsDown = false;
    bool inBackground = false;
};
