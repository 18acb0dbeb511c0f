#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    Vec2 operator/(float f) const { return {x / f, y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    Vec2& operator*=(float f) { return *this = *this * f; }
    bool operator==(const Vec2&) const = default;

    float length() const { return std::sqrt(lengthSquared()); }
    float lengthSquared() const { return x * x + y * y; }
    float distance(Vec2 o) const { return (*this - o).length(); }
    float distanceSquared(Vec2 o) const { return (*this - o).lengthSquared(); }
    float dot(Vec2 o) const { return x * o.x + y * o.y; }
    float angle() const { return std::atan2(y, x); }  // radians, counter-clockwise from the x axis
    Vec2 normalised() const;                          // zero stays zero
    Vec2 turnedLeft() const { return {-y, x}; }       // a quarter turn counter-clockwise
    Vec2 turnedRight() const { return {y, -x}; }
    Vec2 turnedAbout(Vec2 pivot, float radians) const;  // counter-clockwise
    bool isFinite() const { return std::isfinite(x) && std::isfinite(y); }
};

struct Size {
    float width = 0, height = 0;

    bool operator==(const Size&) const = default;
    Size operator*(float f) const { return {width * f, height * f}; }
    bool isFinite() const { return std::isfinite(width) && std::isfinite(height); }
};

struct Rect {
    Vec2 origin;  // lower-left corner
    Size size;

    bool operator==(const Rect&) const = default;
    float left() const { return origin.x; }
    float right() const { return origin.x + size.width; }
    float bottom() const { return origin.y; }
    float top() const { return origin.y + size.height; }
    Vec2 centre() const { return {origin.x + size.width / 2, origin.y + size.height / 2}; }
    bool contains(Vec2 p) const {  // the edges belong to it
        return p.x >= left() && p.x <= right() && p.y >= bottom() && p.y <= top();
    }
    bool intersects(const Rect& o) const {
        return left() <= o.right() && o.left() <= right() && bottom() <= o.top() && o.bottom() <= top();
    }
};

struct Colour {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    bool operator==(const Colour&) const = default;
};

// A flat transformation: what the node tree calculates with.
//   x' = a x + c y + tx,  y' = b x + d y + ty
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Transform then(const Transform& outer) const {  // first this one, then the outer one
        return {outer.a * a + outer.c * b,
                outer.b * a + outer.d * b,
                outer.a * c + outer.c * d,
                outer.b * c + outer.d * d,
                outer.a * tx + outer.c * ty + outer.tx,
                outer.b * tx + outer.d * ty + outer.ty};
    }
    Transform inverse() const;            // of a flattened one: the identity
    Rect bounds(const Rect& rect) const;  // the upright rectangle around the transformed one
    bool operator==(const Transform&) const = default;
};

}  // namespace engine
