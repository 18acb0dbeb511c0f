#pragma once

#include <cstdint>
#include <map>
#include <set>

// What a player has won, and what he has claimed for it.
struct Progress {
    std::set<uint32_t> levels;
    std::set<uint32_t> achievements;
    std::map<uint32_t, uint64_t> missions;  // and the day on which each was claimed last
    uint32_t level = 1;                     // of achievement points
    bool hasUsedCode = false;
};
