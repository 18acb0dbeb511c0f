#include "engine/core/Geometry.h"

#include <algorithm>

namespace engine {

Vec2 Vec2::normalised() const {
    const float size = std::hypot(x, y);
    return size > 0 ? *this / size : Vec2{};
}

Vec2 Vec2::turnedAbout(Vec2 pivot, float radians) const {
    const Vec2 arm = *this - pivot;
    const float cosine = std::cos(radians), sine = std::sin(radians);
    return pivot + Vec2{arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine};
}

Transform Transform::inverse() const {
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
    const Vec2 corners[] = {apply({rect.left(), rect.bottom()}), apply({rect.right(), rect.bottom()}),
                            apply({rect.left(), rect.top()}), apply({rect.right(), rect.top()})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

Matrix4 Matrix4::translation(float x, float y, float z) {
    Matrix4 result;
    result.m[12] = x;
    result.m[13] = y;
    result.m[14] = z;
    return result;
}

Matrix4 Matrix4::rotationZ(float radians) {
    const float cosine = std::cos(radians), sine = std::sin(radians);
    return from({cosine, sine, -sine, cosine, 0, 0});
}

Matrix4 Matrix4::from(const Transform& flat) {
    return {{flat.a, flat.b, 0, 0, flat.c, flat.d, 0, 0, 0, 0, 1, 0, flat.tx, flat.ty, 0, 1}};
}

Matrix4 Matrix4::operator*(const Matrix4& o) const {
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += m[i * 4 + row] * o.m[column * 4 + i];
            result.m[column * 4 + row] = sum;
        }
    }
    return result;
}

// Gauss and Jordan: what turns this matrix into the identity turns the identity into its inverse.
Matrix4 Matrix4::inverse() const {
    std::array<double, 16> rest, result{};
    std::copy(m.begin(), m.end(), rest.begin());
    for (int i = 0; i < 4; ++i) result[i * 5] = 1;

    for (int step = 0; step < 4; ++step) {
        int best = step;
        for (int column = step + 1; column < 4; ++column) {
            if (std::abs(rest[column * 4 + step]) > std::abs(rest[best * 4 + step])) best = column;
        }
        const double pivot = rest[best * 4 + step];
        if (pivot == 0 || !std::isfinite(1 / pivot)) return {};
        for (int row = 0; row < 4; ++row) {
            std::swap(rest[step * 4 + row], rest[best * 4 + row]);
            std::swap(result[step * 4 + row], result[best * 4 + row]);
            rest[step * 4 + row] /= pivot;
            result[step * 4 + row] /= pivot;
        }
        for (int column = 0; column < 4; ++column) {
            const double factor = rest[column * 4 + step];
            if (column == step || factor == 0) continue;
            for (int row = 0; row < 4; ++row) {
                rest[column * 4 + row] -= factor * rest[step * 4 + row];
                result[column * 4 + row] -= factor * result[step * 4 + row];
            }
        }
    }
    Matrix4 inverse;
    std::transform(result.begin(), result.end(), inverse.m.begin(), [](double v) { return float(v); });
    return inverse;
}

}  // namespace engine
