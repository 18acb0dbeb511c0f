#pragma once

#include <deque>
#include <functional>
#include <string>

#include "host/Beginner.h"
#include "host/Finger.h"
#include "host/RandomTouches.h"
#include "host/WayHome.h"

// What a player does, written down beforehand, a line each, done one after the other:
//   tap WHAT; drag FROM TO (see Finger); type TEXT, with Return behind it; see TEXT; fight, a whole battle;
//   wait SECONDS; picture FILE; speed N;
//   random SECONDS, for which whatever there is gets touched (see RandomTouches);
//   home, back to the hub by its buttons and on into a level (see WayHome);
//   or a bare touch: seconds since the start, x, y (in design units) and "began", "moved" or "ended".
// A line that begins with '#' is a remark.
class TouchScript {
public:
    // Servers and other players take their time, however fast the game's runs.
    TouchScript(std::function<bool(const std::string& file)> savePicture, int speed)
        : savePicture(std::move(savePicture)), speed(speed) {}
    TouchScript(const TouchScript&) = delete;
    TouchScript& operator=(const TouchScript&) = delete;

    bool read(const std::string& file);  // false: the log says why

    // Once a frame, with the seconds since the start. False: the log names what couldn't be done.
    bool play(double seconds);
    bool isOver() const { return steps.empty(); }
    int getSpeed() const { return speed; }

private:
    struct Time {
        double played, waited;  // seconds since the start, and since the step before
    };
    struct Step {
        std::function<bool(Time)> play;  // true: done
        double patience = 10;            // real seconds; without end: the next one follows in the same frame
        std::string line = {};           // and where it stands
    };
    Step parse(const std::string& line);  // without play: it can't be understood
    static Step parseTouch(const std::string& line);
    static bool type(const std::string& text);
    bool fight(double seconds);  // true: the battle is over

    std::function<bool(const std::string&)> savePicture;
    int speed;
    Finger finger;
    Moves orders;         // that the finger still has to give
    double nextLook = 0;  // at the battle, in seconds since the fight began
    RandomTouches random;
    WayHome home{random};
    std::deque<Step> steps;
    double begun = 0;  // when the first of them was tried first
};
