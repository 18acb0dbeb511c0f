#pragma once

#include <algorithm>
#include <cstdint>

// A number from the server that the game goes on counting with: so small that two of them fit an int
// together.
inline int toCount(uint64_t number) {
    constexpr uint64_t most = 1'000'000'000;
    return static_cast<int>(std::min(number, most));
}
