/*
 * Drives the application with SDL's events and a loop of frames. Each round of play() first
 * handles the waiting events, which become touches, keys, text or a change to the background, then
 * updates the stage and draws it when a picture is due. Scripted touches run on the same clock and
 * go before the stage's update. open() has to succeed before play(), as the loop uses the window
 * without asking whether it is there.
 */
#include "host/Desktop.h"

#include <SDL.h>

#include <algorithm>
#include <cstdio>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/media/Sound.h"
#include "engine/media/VideoPlayer.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Stage.h"
#include "engine/ui/TextInput.h"

using engine::Clock;
using engine::Stage;
using engine::TouchPhase;

namespace {

constexpr double interval = 1.0 / 60;
// Finger 0 is the one that Finger dispatches with, so the mouse doesn't mix with it. SDL's finger
// 0 becomes 2.
constexpr int mouse = 1;  // its finger; real ones follow

}  // namespace

bool Desktop::open() {
    if (!options.touches.empty() && !touches.read(options.touches)) return false;
    window = DesktopWindow::open(application.graphicsAttributes(), options);
    return window != nullptr;
}

bool Desktop::play() {
    start = lastFrame = Clock::running();
    for (int frames = 0; !isOver(frames);) {
        for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
        if (Stage::get().areFramesStopped()) {
            // Without an event to fill, SDL leaves the one it finds in the queue, and the next
            // round handles it. Rounds spent here don't count as frames.
            SDL_WaitEventTimeout(nullptr, 100);
            continue;
        }
        noticeSleep();
        if (!frame()) return false;
        // At speed 4 the frames 4, 8 and 12 are drawn, and those between are just updated.
        if (++frames % touches.getSpeed() == 0) {
            window->draw();
            if (!options.fixedStep) waitForNextFrame();
        }
    }
    return options.picture.empty() || savePicture(options.picture);
}

// Without a window and a number of frames nobody is left to play once the touches are over.
bool Desktop::isOver(int frames) const {
    if (Stage::get().hasEnded()) return true;
    // A number of frames goes before the script's end: with 300 of them, a script that is over
    // after 100 doesn't stop the loop.
    if (options.frames > 0) return frames >= options.frames;
    return options.headless && !options.touches.empty() && touches.isOver();
}

bool Desktop::frame() {
    if (options.fixedStep || options.speed > 1) Clock::advance(interval);
    if (!touches.play(Clock::running() - start)) return false;
    javaSide.answer();
    Stage::get().frame();
    // Taken after the updates, so a slow update doesn't look like sleep to noticeSleep().
    lastFrame = Clock::running();
    return true;
}

// Whatever has held the program up, nobody has played meanwhile.
void Desktop::noticeSleep() {
    constexpr double longest = 2;
    if (Clock::running() - lastFrame <= longest) return;
    // Away and back at once: the application goes through its usual pause, and the second call
    // sets lastFrame, so the same gap isn't noticed twice.
    setInBackground(true);
    setInBackground(false);
}

bool Desktop::savePicture(const std::string& file) {
    // At a higher speed the last updates may not have been drawn yet.
    window->draw();
    const std::string unfinished = file + ".part";  // somebody may wait for the file
    return window->renderer().savePicture(unfinished) && std::rename(unfinished.c_str(), file.c_str()) == 0;
}

// The screen's own rhythm leads as far as it is slow enough.
void Desktop::waitForNextFrame() {
    const double now = static_cast<double>(SDL_GetTicks64()) / 1000;
    // After a delay of more than one interval the lost time is dropped, not caught up with a burst
    // of frames. With 10.000 as the last due time and 10.005 now, the next is due at 10.0167 and
    // the wait is 11 ms.
    nextFrame = std::max(nextFrame + interval, now - interval);
    if (nextFrame > now) SDL_Delay(static_cast<Uint32>((nextFrame - now) * 1000));
}

void Desktop::handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:  // the window's button, Ctrl-C or a kind kill
            Stage::get().end();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                dropTouches();
                application.focusLost();
            }
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) setInBackground(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) setInBackground(false);
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) window->renderer().resized();
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            // After dropTouches() the touch is already cancelled; the release that still comes
            // must not end it again.
            if (event.type == SDL_MOUSEBUTTONUP && !mouseIsDown) break;
            mouseIsDown = event.type == SDL_MOUSEBUTTONDOWN;
            touch(mouseIsDown ? TouchPhase::began : TouchPhase::ended, mouse,
                  static_cast<float>(event.button.x), static_cast<float>(event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (!mouseIsDown) break;
            touch(TouchPhase::moved, mouse, static_cast<float>(event.motion.x),
                  static_cast<float>(event.motion.y));
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            int width = 0, height = 0;
            // SDL gives a finger's place as a share of the window: 0.5 in a width of 1280 is 640.
            SDL_GetWindowSize(SDL_GetWindowFromID(event.tfinger.windowID), &width, &height);
            touch(event.type == SDL_FINGERDOWN     ? TouchPhase::began
                  : event.type == SDL_FINGERMOTION ? TouchPhase::moved
                                                   : TouchPhase::ended,
                  mouse + 1 + static_cast<int>(event.tfinger.fingerId),
                  event.tfinger.x * static_cast<float>(width), event.tfinger.y * static_cast<float>(height));
            break;
        }
        case SDL_TEXTINPUT:
            engine::TextInput::get().type(event.text.text);
            break;
        case SDL_KEYDOWN: {
            const int key = event.key.keysym.sym;
            // SDL repeats this event while the key is held, so holding backspace goes on deleting.
            if (key == SDLK_BACKSPACE) engine::TextInput::get().backspace();
            if (key == SDLK_RETURN || key == SDLK_KP_ENTER) engine::TextInput::get().enter();
            break;
        }
        case SDL_KEYUP: {
            const int key = event.key.keysym.sym;
            Stage::get().keyReleased(key == SDLK_ESCAPE ? engine::backKey : key);
            break;
        }
    }
}

void Desktop::touch(TouchPhase phase, int finger, float windowX, float windowY) {
    // While the frames stand still new phases are dropped; dropTouches() doesn't come through here
    // and still cancels.
    if (Stage::get().areFramesStopped()) return;
    engine::Touches::get().dispatch(phase, finger, window->renderer().toDesign(windowX, windowY));
}

// Nobody tells any more when they end.
void Desktop::dropTouches() {
    engine::Touches::get().cancelAll();
    mouseIsDown = false;
}

void Desktop::setInBackground(bool away) {
    // SDL's events and noticeSleep() may ask for the same state twice; the application hears of
    // each change once.
    if (away == inBackground) return;
    inBackground = away;
    if (away) {
        dropTouches();
        application.toBackground();
        engine::VideoPlayer::pauseAll();
        engine::Sound::pauseAll();
    } else {
        Clock::followDevice();
        engine::Sound::resumeAll();
        application.toForeground();
        // Otherwise the time spent away would count as a gap in noticeSleep() and send the
        // application away again.
        lastFrame = Clock::running();
    }
}
