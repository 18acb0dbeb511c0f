/*
 * Checks the points, rectangles and transforms of the engine against results worked out by hand.
 */
#include "engine/core/Geometry.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr float quarter = 1.57079633f;

void expectNear(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-4);
    EXPECT_NEAR(a.y, b.y, 1e-4);
}

}  // namespace

TEST(Geometry, Points) {
    EXPECT_EQ(Vec2{}.normalised(), Vec2{});
    expectNear(Vec2{3, 4}.normalised(), {0.6f, 0.8f});
    expectNear(Vec2{2, 1}.turnedAbout({1, 1}, quarter), {1, 2});
    EXPECT_EQ((Vec2{1, 0}.turnedLeft()), (Vec2{0, 1}));
    EXPECT_EQ((Vec2{1, 0}.turnedRight()), (Vec2{0, -1}));
}

TEST(Geometry, ARectangleContainsItsEdges) {
    const Rect rect = {{10, 20}, {30, 40}};
    for (const Vec2 corner : {Vec2{10, 20}, Vec2{40, 20}, Vec2{10, 60}, Vec2{40, 60}}) {
        EXPECT_TRUE(rect.contains(corner));
    }
    EXPECT_FALSE(rect.contains({40.01f, 30}));
}

TEST(Geometry, TransformsGoThereAndBack) {
    const Transform turned = {0, 2, -2, 0, 5, 7};  // a quarter turn, twice the size
    const Transform both = turned.then({1, 0, 0, 3, 100, 0});
    // The first transform takes (1, 0) to (5, 7 + 2) = (5, 9); the second makes that (5 + 100, 3 *
    // 9).
    expectNear(both.apply({1, 0}), {105, 27});
    expectNear(both.inverse().apply(both.apply({3, -4})), {3, -4});
    // The corners land on x from -1 to 5 and y from 7 to 9, hence the size 6 by 2.
    EXPECT_EQ(turned.bounds({{0, 0}, {1, 3}}), (Rect{{-1, 7}, {6, 2}}));
    // With a determinant of 0 there is no inverse, so the default transform comes back.
    EXPECT_EQ((Transform{0, 0, 0, 1, 5, 5}.inverse()), Transform{}) << "flattened";
}
