/*
 * The longer calculations behind the vectors and transforms of the node tree.
 */
#include "engine/core/Geometry.h"

#include <algorithm>

namespace engine {

Vec2 Vec2::normalised() const {
    // hypot doesn't overflow where squaring a large x or y would.
    const float size = std::hypot(x, y);
    return size > 0 ? *this / size : Vec2{};
}

Vec2 Vec2::turnedAbout(Vec2 pivot, float radians) const {
    const Vec2 arm = *this - pivot;
    const float cosine = std::cos(radians), sine = std::sin(radians);
    return pivot + Vec2{arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine};
}

Transform Transform::inverse() const {
    // In double, since the difference of two float products could lose its digits. Scales 2 and 4
    // with tx 6 give area 8, and the inverse has scales 0.5 and 0.25 with tx -3. An area that is
    // not a number also ends as the identity.
    const double area = double(a) * d - double(b) * c;
    if (area == 0 || !std::isfinite(1 / area)) return {};
    const auto part = [area](double value) { return static_cast<float>(value / area); };
    return {part(d),
            part(-b),
            part(-c),
            part(a),
            part(double(c) * ty - double(d) * tx),
            part(double(b) * tx - double(a) * ty)};
}

Rect Transform::bounds(const Rect& rect) const {
    // Once turned, any of the four corners may lie outermost.
    const Vec2 corners[] = {apply({rect.left(), rect.bottom()}), apply({rect.right(), rect.bottom()}),
                            apply({rect.left(), rect.top()}), apply({rect.right(), rect.top()})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

}  // namespace engine
