#pragma once

#include <cstdint>
#include <set>

// What a player has won, and what he has claimed for it.
struct Progress {
    std::set<uint32_t> levels;
    std::set<uint32_t> achievements, missions;
    uint32_t level = 1;  // of achievement points
    bool hasUsedCode = false;
};
