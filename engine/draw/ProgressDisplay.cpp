/*
 * Shows a share of one picture, as a rectangle that grows from a fixed point or as a sector swept
 * by a clock hand. The setters store values; draw() reads them and chooses between nothing, the
 * whole picture and one of the two shapes. Both shapes are first outlined in fractions of the
 * picture, and drawFan() turns the outline into triangles. The sprite gives its frame and colour
 * at the time of drawing, but its size when it is set.
 */
#include "engine/draw/ProgressDisplay.h"

#include <algorithm>
#include <array>
#include <numbers>

namespace engine {

namespace {

// Draws a part of the picture; points in fractions of it, from its lower-left corner. The first one sees all
// others.
void drawFan(Painter& painter, const SpriteFrame& frame, Size size, const Transform& toWorld, Colour colour,
             const Vec2* points, int count) {
    constexpr int most = 8;
    const Rect part = frame.part();  // from the top, as in pictures
    std::array<Corner, most> corners;
    std::array<int, 3 * (most - 2)> indices;
    for (int i = 0; i < count; ++i) {
        const Vec2 p = points[i];
        corners[i].position = toWorld.apply({p.x * size.width, p.y * size.height});
        // Fractions count upwards but the texture part downwards, so y is turned over: p.y = 1
        // reads the top of the part.
        corners[i].texture = part.origin + Vec2{p.x * part.size.width, (1 - p.y) * part.size.height};
        corners[i].colour = colour;
    }
    // The triangles share corner 0, so four corners give (0, 1, 2) and (0, 2, 3).
    for (int i = 0; i < count - 2; ++i) {
        indices[3 * i] = 0;
        indices[3 * i + 1] = i + 1;
        indices[3 * i + 2] = i + 2;
    }
    painter.triangles(frame.texture(), corners.data(), count, indices.data(), 3 * (count - 2));
}

// Where a ray from a point of the picture, turned clockwise from the top, leaves it.
Vec2 edgeAt(Vec2 from, float radians, Size size) {
    const Vec2 way = {std::sin(radians) / size.width, std::cos(radians) / size.height};
    const auto distance = [](float from, float way) {
        if (std::abs(way) < 1e-9f) return INFINITY;
        return ((way > 0 ? 1 : 0) - from) / way;
    };
    // The nearer side ends the ray. From (0.5, 0.5) to the right in a 100 x 50 picture, x needs
    // 0.5 / 0.01 = 50 and y is never reached, which gives (1, 0.5).
    const Vec2 edge = from + way * std::min(distance(from.x, way.x), distance(from.y, way.y));
    return {std::clamp(edge.x, 0.0f, 1.0f), std::clamp(edge.y, 0.0f, 1.0f)};
}

}  // namespace

Ptr<ProgressDisplay> ProgressDisplay::create(const Ptr<Sprite>& picture, Kind kind) {
    auto display = make<ProgressDisplay>();
    display->setPicture(picture);
    display->setKind(kind);
    return display;
}

ProgressDisplay::ProgressDisplay() {
    setAnchor({0.5f, 0.5f});
}

void ProgressDisplay::setPicture(const Ptr<Sprite>& picture) {
    sprite = picture;
    setSize(picture ? picture->size() : Size());
}

void ProgressDisplay::setPercent(float percent) {
    // NaN and infinity leave the old value in place.
    if (std::isfinite(percent)) part = std::clamp(percent, 0.0f, 100.0f);
}

void ProgressDisplay::draw(Painter& painter, const Transform& toWorld, float opacity) {
    const SpriteFrame* frame = sprite ? sprite->frame() : nullptr;
    const Size area = size();
    // edgeAt() divides by both sizes, so they must be positive.
    if (!frame || part == 0 || area.width <= 0 || area.height <= 0) return;

    const Colour shade = faded(tinted(colour(), sprite->colour()), opacity);
    if (part == 100) return painter.picture(*frame, area, toWorld, shade);
    shape == Kind::bar ? drawBar(painter, *frame, toWorld, shade)
                       : drawRadial(painter, *frame, toWorld, shade);
}

void ProgressDisplay::drawBar(Painter& painter, const SpriteFrame& frame, const Transform& toWorld,
                              Colour shade) const {
    const float missing = 1 - part / 100;
    const Vec2 shown = {1 - growth.x * missing, 1 - growth.y * missing};
    // At 25 percent with growth (1, 0), shown is (0.25, 1): fixed.x = 0 gives x from 0 to 0.25,
    // fixed.x = 0.5 gives 0.375 to 0.625.
    const Vec2 low = {fixed.x * (1 - shown.x), fixed.y * (1 - shown.y)}, high = low + shown;
    const Vec2 corners[] = {low, {high.x, low.y}, high, {low.x, high.y}};
    drawFan(painter, frame, size(), toWorld, shade, corners, 4);
}

void ProgressDisplay::drawRadial(Painter& painter, const SpriteFrame& frame, const Transform& toWorld,
                                 Colour shade) const {
    constexpr float circle = 2 * std::numbers::pi_v<float>;
    const Size area = size();
    const float end = circle * part / 100;

    // The centre, the point above it, the corners that the hand has passed, the point that it is at.
    Vec2 points[7] = {fixed, {fixed.x, 1}};
    // At most 2 + 4 + 1 = 7 points come together, which fits this array and the 8 of drawFan().
    int count = 2;
    static constexpr Vec2 clockwise[] = {{1, 1}, {1, 0}, {0, 0}, {0, 1}};
    for (int i = 0; i < 4; ++i) {
        const Vec2 corner = clockwise[backwards ? 3 - i : i];
        const Vec2 way = {(corner.x - fixed.x) * area.width, (corner.y - fixed.y) * area.height};
        float angle = std::atan2(backwards ? -way.x : way.x, way.y);
        if (angle < 0) angle += circle;
        // At 25 percent of a square, seen from its centre, the corner at 45 degrees is passed and
        // the one at 135 is not.
        if (angle < end) points[count++] = corner;
    }
    points[count++] = edgeAt(fixed, backwards ? -end : end, area);
    drawFan(painter, frame, area, toWorld, shade, points, count);
}

}  // namespace engine
