#pragma once

#include <random>

#include "LocalServer.h"

// Breaks connections, and lets answers come late, never, or as nonsense.
class Mischief {
public:
    Mischief(LocalServer& server, unsigned seed) : server(server), random(seed) {}
    void begin();
    void end();

private:
    int number(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); }

    LocalServer& server;
    std::mt19937 random;
};
