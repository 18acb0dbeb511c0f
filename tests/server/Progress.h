#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <utility>

// What a player has won, and what he has claimed for it.
struct Progress {
    std::set<std::pair<uint32_t, uint32_t>> wins;  // levels and times: one that is told twice counts once
    std::set<uint32_t> achievements;
    std::map<uint32_t, uint64_t> missions;  // and the day on which each was claimed last
    uint32_t level = 1;                     // of achievement points
    bool hasUsedCode = false;
};
