#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

class SpriteFrame;
class Texture;

enum class Blend { normal, additive };

// A colour with the opacity (0 to 1) that draw() is given.
inline Colour faded(Colour colour, float opacity) {
    colour.a = static_cast<uint8_t>(colour.a * opacity + 0.5f);
    return colour;
}

// A colour seen through another one.
inline Colour tinted(Colour colour, Colour tint) {
    const auto mix = [](int a, int b) { return static_cast<uint8_t>(a * b / 255); };
    return {mix(colour.r, tint.r), mix(colour.g, tint.g), mix(colour.b, tint.b), mix(colour.a, tint.a)};
}

struct Corner {
    Vec2 position;  // world space
    Vec2 texture;   // in design units of the picture, from its upper-left corner
    Colour colour;
};

// What nodes draw with. Neighbours that share a texture and a blend mode go out as one call.
class Painter {
public:
    virtual ~Painter() = default;

    // A rectangle of the given size, lower-left corner at the origin of toWorld, showing a part of a picture.
    virtual void picture(const SpriteFrame& frame, Size size, const Transform& toWorld, Colour colour,
                         Blend blend = Blend::normal, bool flipX = false, bool grey = false) = 0;
    // Triangles, three indices each; null texture: plain colours.
    virtual void triangles(const Texture* texture, const Corner* corners, int cornerCount, const int* indices,
                           int indexCount, Blend blend = Blend::normal, bool grey = false) = 0;
    // A colour over the whole window, but for the holes: convex polygons in world space, which may overlap.
    virtual void dim(Colour colour, const std::vector<std::vector<Vec2>>& holes) = 0;
    // Nothing is drawn outside; nested ones cut each other. World space, upright.
    virtual void pushClip(const Rect& area) = 0;
    virtual void popClip() = 0;
    virtual bool isVisible(const Rect& worldBounds) const = 0;  // false: outside window and clip
};

}  // namespace engine
