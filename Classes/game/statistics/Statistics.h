#pragma once

// Tells the analytics services what happens in the game.
class Statistics {
public:
    bool init();  // false: none of them runs
};
