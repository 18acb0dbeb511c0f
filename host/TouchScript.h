#pragma once

#include <deque>
#include <functional>
#include <string>

#include "host/Finger.h"
#include "host/RandomTouches.h"

// What a player does, written down beforehand, a line each, done one after the other:
//   tap WHAT; drag FROM TO (see Finger); type TEXT, with Return behind it; wait SECONDS; picture FILE;
//   random SECONDS, for which whatever there is gets touched (see RandomTouches);
//   or a bare touch: seconds since the start, x, y (in design units) and "began", "moved" or "ended".
// A line that begins with '#' is a remark.
class TouchScript {
public:
    explicit TouchScript(std::function<bool(const std::string& file)> savePicture)
        : savePicture(std::move(savePicture)) {}
    TouchScript(const TouchScript&) = delete;
    TouchScript& operator=(const TouchScript&) = delete;

    bool read(const std::string& file);  // false: the log says why

    // Once a frame, with the seconds since the start. False: what the log names couldn't be done within ten
    // seconds.
    bool play(double seconds);
    bool isOver() const { return steps.empty(); }

private:
    struct Time {
        double played, waited;  // seconds since the start, and since the step before
    };
    struct Step {
        std::function<bool(Time)> play;  // true: done
        bool isTimed = false;            // done when its time has come, and the next one in the same frame
        std::string line = {};           // and where it stands
    };
    Step parse(const std::string& line);  // without play: it can't be understood
    static Step parseTouch(const std::string& line);
    static bool type(const std::string& text);

    std::function<bool(const std::string&)> savePicture;
    Finger finger;
    RandomTouches random;
    std::deque<Step> steps;
    double begun = 0;  // when the first of them was tried first
};
