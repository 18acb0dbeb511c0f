#pragma once

#include <map>
#include <string>

#include "host/Finger.h"

// Somebody who touches whatever there is, most of all what he has touched least, to find what nobody has
// thought of. The log tells what he did and where.
class RandomTouches {
public:
    bool play(double seconds);  // once a frame, with those since the start; true: no finger is down

private:
    void choose(double seconds);
    std::string spot(std::string& name);  // where he touches next

    Finger finger;
    std::string from, to;  // without "to" it is a tap
    int pause = 0;         // frames until the next one
    std::map<std::string, int> touched;
};
