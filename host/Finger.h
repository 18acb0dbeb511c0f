#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/ui/Widget.h"

// A finger that finds its own way over the screen, as a player's does. What it is to touch is told by
//   the name of a button, the name of its callback or the text on it; of several that can be touched the
//   first one from the top and the left, with " #2" behind the name the second one;
//   the number of a building, while the battle runs;
//   a place in design units: "640,360".
class Finger {
public:
    // Called once a frame until they answer true: then it is done. Nothing is touched before it is in front
    // and stands still.
    bool tap(const std::string& what);
    bool drag(const std::string& from, const std::string& to);
    bool isDown() const { return !way.empty(); }

    struct Spot {
        std::string name;  // of a button, or a building's number
        engine::Vec2 place;
        const engine::Widget* button;  // null: a building
    };
    static std::vector<Spot> spots();           // all that is in front
    static bool sees(const std::string& text);  // anywhere on the screen
    static std::string whatCanBeTouched();      // names of buttons, for whoever wonders why nothing happens

private:
    struct Target {
        engine::Vec2 place;
        engine::Ptr<engine::Widget> button;  // null: a building, or a bare place
    };
    struct Touch {
        engine::TouchPhase phase;
        engine::Vec2 place;
    };
    static bool find(const std::string& what, Target& target);
    bool press(const std::string& what);
    bool goOn();  // true: at the end of its way

    Target aim;        // as last seen
    int patience = 0;  // frames to wait, since something else has taken the last touch
    std::deque<Touch> way;
};
