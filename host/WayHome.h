#pragma once

#include "host/RandomTouches.h"

// Somebody who has had enough of what he did: he goes back to the hub, and on into a level, by the buttons
// that say so. Whoever can't is in a trap, even if another button would lead him out of it.
class WayHome {
public:
    explicit WayHome(RandomTouches& player) : player(player) {}

    bool play(double seconds);  // once a frame, with those since the start; true: the level has begun

private:
    RandomTouches& player;
    bool hasBeenHome = false;
};
