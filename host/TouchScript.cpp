#include "host/TouchScript.h"

#include <fstream>
#include <sstream>

#include "engine/core/Log.h"

using engine::TouchPhase;

std::optional<TouchScript> TouchScript::read(const std::string& file) {
    TouchScript script;
    std::ifstream stream(file);
    if (!stream) {
        engine::log("There are no touches \"%s\"", file.c_str());
        return std::nullopt;
    }
    for (std::string line; std::getline(stream, line);) {
        if (line.empty()) continue;
        std::istringstream fields(line);
        Step step{};
        std::string phase;
        fields >> step.seconds >> step.position.x >> step.position.y >> phase;
        const bool isKnown = phase == "began" || phase == "moved" || phase == "ended";
        if (!fields || !isKnown) {
            engine::log("\"%s\" is no touch: seconds x y began|moved|ended", line.c_str());
            return std::nullopt;
        }
        step.phase = phase == "began"   ? TouchPhase::began
                     : phase == "moved" ? TouchPhase::moved
                                        : TouchPhase::ended;
        script.steps.push_back(step);
    }
    return script;
}

void TouchScript::play(double seconds) {
    constexpr double rounding = 1e-6;  // thirty frames are a little less than half a second
    while (!steps.empty() && steps.front().seconds <= seconds + rounding) {
        const Step step = steps.front();
        steps.pop_front();
        engine::Touches::get().dispatch(step.phase, 1, step.position);
    }
}
