#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "host/Finger.h"

// Somebody who touches whatever there is, most of all what he has touched least, to find what nobody has
// thought of. The log tells what he did and where.
class RandomTouches {
public:
    using Names = std::vector<std::string>;

    // Once a frame, with the seconds since the start; true: no finger is down. While one of the wanted
    // buttons is in front, he taps the first of them and nothing else.
    bool play(double seconds, const Names& wanted = {});
    std::string lastTouches() const;  // a handful; what was repeated is told once

private:
    std::string choose(const Names& wanted);  // what the log is told of it
    bool findFirst(const Names& wanted, std::string& name);
    std::string spot(std::string& name);  // where he touches next

    Finger finger;
    std::string from, to;  // without "to" it is a tap
    int pause = 0;         // frames until the next one
    std::map<std::string, int> touched;
    std::deque<std::string> last;
};
