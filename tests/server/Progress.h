#pragma once

#include <cstdint>
#include <set>

// What a player has claimed.
struct Progress {
    std::set<uint32_t> achievements, missions;
    uint32_t level = 1;  // of achievement points
};
