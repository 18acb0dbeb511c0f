/*
 * Draws the rectangles that widgets are made of: pictures cut into nine parts, whole stretched
 * pictures and plain coloured areas. A Skin keeps a picture's name and frame in step and hands the
 * frame to drawSliced. That has cut place the lines along each axis, then sends all nine parts to
 * the painter as one set of triangles.
 */
#include "engine/ui/Skin.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {

// Where the cuts lie along one axis: those of the picture, and the same on the widget. Borders that don't
// fit side by side shrink together.
struct Cuts {
    std::array<float, 4> picture, widget;
};

// A picture 30 long with cuts at 10 and 20 gives 0, 10, 90, 100 on a length of 100. On a length of
// 10 the borders need 20, so fit is 0.5 and the cuts are 0, 5, 5, 10: the middle vanishes and
// nothing overlaps.
Cuts cut(float from, float to, float pictureLength, float length) {
    from = std::clamp(from, 0.0f, pictureLength);
    to = std::clamp(to, from, pictureLength);
    const float borders = from + pictureLength - to;
    const float fit = borders > length ? length / borders : 1;
    return {{0, from, to, pictureLength}, {0, from * fit, length - (pictureLength - to) * fit, length}};
}

}  // namespace

void drawSliced(Painter& painter, const SpriteFrame& frame, const Rect& middle, Size size,
                const Transform& toWorld, Colour colour, bool grey) {
    if (size.width <= 0 || size.height <= 0) return;
    if (middle.size.width <= 0 || middle.size.height <= 0) {
        return painter.picture(frame, size, toWorld, colour, Blend::normal, false, grey);
    }
    const Rect part = frame.part();
    const Cuts x = cut(middle.left(), middle.right(), part.size.width, size.width);
    const Cuts y = cut(middle.bottom(), middle.top(), part.size.height, size.height);
    std::array<Corner, 16> corners;
    std::array<int, 54> indices;
    int next = 0;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            const int at = row * 4 + column;
            // Rows count down from the upper edge, as the middle does, while the widget's y points
            // up, hence the subtraction.
            corners[at].position = toWorld.apply({x.widget[column], size.height - y.widget[row]});
            corners[at].texture = part.origin + Vec2{x.picture[column], y.picture[row]};
            corners[at].colour = colour;
            // The last row and column only close the parts before them, so 9 parts of 6 indices
            // fill the 54.
            if (row == 3 || column == 3) continue;
            for (const int corner : {at, at + 1, at + 5, at, at + 5, at + 4}) indices[next++] = corner;
        }
    }
    painter.triangles(frame.texture(), corners.data(), 16, indices.data(), next, Blend::normal, grey);
}

void drawPlain(Painter& painter, const Rect& area, const Transform& toWorld, Colour colour) {
    const Vec2 points[] = {
        area.origin, {area.right(), area.bottom()}, {area.right(), area.top()}, {area.left(), area.top()}};
    Corner corners[4];
    for (int i = 0; i < 4; ++i) corners[i] = {toWorld.apply(points[i]), {}, colour};
    constexpr int indices[] = {0, 1, 2, 0, 2, 3};
    painter.triangles(nullptr, corners, 4, indices, 6);
}

void Skin::setPicture(const std::string& name) {
    if (name == this->name) return;
    if (name.empty()) {
        frame = nullptr;
    } else if (const Ptr<SpriteFrame> found = SpriteFrames::get().picture(name)) {
        frame = found;
    } else {
        // The name stays as it was too, so asking for the same picture later looks it up again.
        return;
    }
    this->name = name;
}

void Skin::draw(Painter& painter, const Rect& middle, Size size, const Transform& toWorld, Colour colour,
                bool grey) const {
    if (frame) drawSliced(painter, *frame, middle, size, toWorld, colour, grey);
}

}  // namespace engine
