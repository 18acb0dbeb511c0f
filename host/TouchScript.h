#pragma once

#include <deque>
#include <optional>
#include <string>

#include "engine/stage/Touches.h"

// Touches of one finger, written down beforehand: a line each with seconds since the start, x, y (in design
// units) and "began", "moved" or "ended".
class TouchScript {
public:
    static std::optional<TouchScript> read(const std::string& file);  // nothing: says why in the log

    void play(double seconds);  // sends what is due by now

private:
    struct Step {
        double seconds;
        engine::Vec2 position;
        engine::TouchPhase phase;
    };
    std::deque<Step> steps;
};
