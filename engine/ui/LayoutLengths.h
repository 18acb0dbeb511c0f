#pragma once

#include <optional>
#include <string_view>

#include "engine/core/Geometry.h"

namespace engine {

// A part of what lies around, and a number of units: "120", "50%", "50%-20", "right-20".
struct LayoutLength {
    float part = 0, units = 0;
    float of(float whole) const { return whole * part + units; }
};

struct LayoutLengths {
    LayoutLength x, y;
    Vec2 of(Size around) const { return {x.of(around.width), y.of(around.height)}; }
    Size sizeIn(Size around) const { return {x.of(around.width), y.of(around.height)}; }
};

// Two lengths, across and up. A single number stands for both, a single side for its middle: "top".
std::optional<LayoutLengths> lengthsOf(std::string_view text);

}  // namespace engine
