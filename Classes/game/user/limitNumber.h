#pragma once

#include <algorithm>
#include <cstdint>

// A number that a server has told, as an int. There is room above it: it may be added to another one.
inline int limitNumber(uint32_t value) {
    return static_cast<int>(std::min<uint32_t>(value, INT32_MAX / 2));
}
