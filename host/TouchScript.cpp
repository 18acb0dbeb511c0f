/*
 * Plays a script of touches against the running game. read turns each line into a step, a function
 * that is tried once a frame until it returns true. play works on the front of the queue only and
 * gives up when a step's patience is at its end. The steps share one finger and the time at which
 * the current one began.
 */
#include "host/TouchScript.h"

#include <fstream>
#include <limits>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/ui/TextInput.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "host/Beginner.h"

using engine::TouchPhase;

namespace {

constexpr double oneMinute = 60, fiveMinutes = 300;
constexpr double forEver = std::numeric_limits<double>::infinity();

}  // namespace

bool TouchScript::read(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) {
        engine::log("[error]There are no touches \"%s\"", file.c_str());
        return false;
    }
    int number = 0;
    for (std::string line; std::getline(stream, line);) {
        ++number;
        // Cuts blanks and a carriage return off the end. For a line of blanks find_last_not_of
        // gives npos, and npos + 1 is 0, so all of it goes. Only a '#' in the first column makes a
        // remark; the one in "tap WHAT #2" stays.
        line.erase(std::min(line.find('#') == 0 ? 0 : line.size(), line.find_last_not_of(" \t\r") + 1));
        if (line.empty()) continue;
        Step step = parse(line);
        if (!step.play) {
            engine::log("[error]%s:%d: \"%s\" is no touch; see --help", file.c_str(), number, line.c_str());
            return false;
        }
        step.line = file + ":" + std::to_string(number) + ": " + line;
        steps.push_back(std::move(step));
    }
    return true;
}

TouchScript::Step TouchScript::parse(const std::string& line) {
    std::istringstream words(line);
    std::string verb, rest;
    words >> verb;
    // The rest keeps its inner blanks, so a text of several words can be tapped. "drag" splits it
    // at the blanks, so neither of its ends can contain one.
    std::getline(words >> std::ws, rest);
    std::istringstream objects(rest);

    if (verb == "tap" && !rest.empty()) return {[=, this](Time) { return finger.tap(rest); }};
    if (verb == "see" && !rest.empty()) return {[=](Time) { return Finger::sees(rest); }, fiveMinutes};
    if (verb == "fight" && rest.empty()) {
        return {[this](Time time) { return fight(time.waited); }, fiveMinutes};
    }
    if (verb == "type" && !rest.empty()) return {[=](Time) { return type(rest); }};
    if (verb == "picture" && !rest.empty()) return {[=, this](Time) { return savePicture(rest); }};
    if (std::string from, to; verb == "drag" && objects >> from >> to) {
        return {[=, this](Time) { return finger.drag(from, to); }};
    }
    if (double seconds; verb == "wait" && objects >> seconds) {
        return {[=](Time time) { return time.waited >= seconds; }, forEver};
    }
    if (int times; verb == "speed" && objects >> times && times > 0) {
        return {[=, this](Time) { return speed = times, true; }};
    }
    if (double seconds; verb == "random" && objects >> seconds) {
        // random.play comes first so that it runs in every frame. The step ends only when the time
        // is up and no finger is down.
        return {[=, this](Time time) { return random.play(time.played) && time.waited >= seconds; }, forEver};
    }
    if (verb == "home" && rest.empty()) {
        return {[this](Time time) { return home.play(time.played); }, oneMinute};
    }
    return parseTouch(line);
}

TouchScript::Step TouchScript::parseTouch(const std::string& line) {
    std::istringstream fields(line);
    double seconds = 0;
    engine::Vec2 place;
    std::string phase;
    fields >> seconds >> place.x >> place.y >> phase;
    const bool isKnown = phase == "began" || phase == "moved" || phase == "ended";
    // A step without a function tells read that the line can't be understood.
    if (!fields || !isKnown) return {};
    const TouchPhase sent = phase == "began"   ? TouchPhase::began
                            : phase == "moved" ? TouchPhase::moved
                                               : TouchPhase::ended;
    return {[=](Time time) {
                // Counts from the start of the program, not from the step before, so a touch whose
                // time has passed is sent at once.
                if (time.played < seconds) return false;
                engine::Touches::get().dispatch(sent, 1, place);
                return true;
            },
            forEver};
}

bool TouchScript::type(const std::string& text) {
    engine::TextInput& keyboard = engine::TextInput::get();
    // Not done yet: the field may open some frames after the tap, and the step is tried again
    // until then.
    if (!keyboard.isOpen()) return false;
    keyboard.type(text);
    keyboard.enter();
    return true;
}

// Like a player who has just begun. The orders of one moment are given one after the other; those that can't
// be given any more are forgotten.
bool TouchScript::fight(double seconds) {
    // Takes the orders from the back. A drag lasts several frames, and its order is removed only
    // when it is done.
    if (!orders.from.empty() && finger.drag(std::to_string(orders.from.back()), std::to_string(orders.to))) {
        orders.from.pop_back();
    }
    if (finger.isDown()) return false;
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    const BaseMode* mode = Singleton<BalanceControl>::Get()->getCurMode();
    if (!battle.isBorning() || !mode || mode->isOver()) {
        orders = {};
        // nextLook is above 0 only if the battle was seen running. So before it begins this says
        // "not over", and afterwards it says "over" once and is reset for the next fight.
        return std::exchange(nextLook, 0) > 0;
    }
    if (seconds >= nextLook) {
        nextLook = seconds + 2;
        orders = moveAsABeginner(battle.getOutputPercent());
    }
    return false;
}

bool TouchScript::play(double seconds) {
    constexpr double rounding = 1e-6;  // thirty frames are a little less than half a second
    while (!steps.empty()) {
        const Step& step = steps.front();
        const double waited = seconds - begun;
        if (!step.play({seconds + rounding, waited + rounding})) {
            // The clock counts game time, patience real time: at speed 4 the usual ten seconds are
            // forty on this clock.
            if (waited < step.patience * speed) return true;
            const bool isLed = Singleton<GuideManager>::Get()->getIsRunning();
            const std::string touches = random.lastTouches();
            engine::log("[error]%s: can't be done%s%s. What can be touched%s: %s", step.line.c_str(),
                        touches.empty() ? "" : " after ", touches.c_str(),
                        isLed ? ", if the tutorial allows it" : "", Finger::whatCanBeTouched().c_str());
            return false;
        }
        // Has to be read before pop_front destroys the step.
        const bool goesOn = step.patience == forEver;
        steps.pop_front();
        begun = seconds;
        if (!goesOn) break;  // the game has to see what was done
    }
    return true;
}
