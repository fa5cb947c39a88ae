/*
 * Pins down the conventions of the maths helpers, colours, curves and random numbers: the sense of
 * angles, where values are clamped and what degenerate input gives. Rotations are compared by what
 * they do to a vector or by the angle between them, since different Euler angles can mean the same
 * turn.
 */
#include "engine/core/maths.h"

#include <gtest/gtest.h>

#include "engine/core/curve.h"
#include "engine/core/random.h"

namespace {

testing::AssertionResult near(Vec3 a, Vec3 b) {
    if (glm::length(a - b) < 1e-3f) return testing::AssertionSuccess();
    return testing::AssertionFailure()
           << a.x << ' ' << a.y << ' ' << a.z << " is not near " << b.x << ' ' << b.y << ' ' << b.z;
}

TEST(Maths, YawTurnsForwardTowardsRightAndPitchUpIsNegative) {
    EXPECT_TRUE(near(fromEuler({0, 90, 0}) * axis::forward, axis::right));
    EXPECT_TRUE(near(fromEuler({-90, 0, 0}) * axis::forward, axis::up));
    EXPECT_FLOAT_EQ(heading(axis::right), 90);
    EXPECT_TRUE(near(direction(30), fromEuler({0, 30, 0}) * axis::forward));
    // About z first, then x, then y.
    const Vec3 turned = turnAbout(axis::up, 30) *
                        (turnAbout(axis::right, 20) * (turnAbout(axis::forward, 10) * axis::right));
    EXPECT_TRUE(near(fromEuler({20, 30, 10}) * axis::right, turned));
}

TEST(Maths, EulerAnglesReadBackAsTheSameRotation) {
    for (const Vec3& angles : {Vec3(10, 20, 30), Vec3(350, 200, 300), Vec3(90, 40, 0),
                               Vec3(270, 0, 0), Vec3(0, 180, 0)}) {
        const Vec3 back = toEuler(fromEuler(angles));
        EXPECT_LT(angleBetween(fromEuler(back), fromEuler(angles)), 0.1f);
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(back[i] >= 0 && back[i] < 360);
    }
}

TEST(Maths, ShortVectorsHaveNoDirection) {
    EXPECT_EQ(unit(Vec3(1e-5f, 0, 0)), Vec3(0));
    // Just above the limit a vector is brought to full length; at 1e-5 the result is zero, not a
    // direction made of rounding errors.
    EXPECT_EQ(unit(Vec3(2e-5f, 0, 0)), axis::right);
    EXPECT_EQ(lookAlong(Vec3(0)), noTurn);
    EXPECT_TRUE(near(lookAlong(axis::up) * axis::forward, axis::up));
    EXPECT_TRUE(near(lookAlong({3, 0, 4}) * axis::forward, {0.6f, 0, 0.8f}));
}

TEST(Maths, BlendsClampAndAnglesTakeTheShorterWay) {
    EXPECT_EQ(blend(2.0f, 4.0f, 1.5f), 4);
    EXPECT_EQ(blend(Vec3(2), Vec3(4), -1.0f), Vec3(2));
    // The way from 350 to 20 is 30 degrees through 0; half of it leads to 365, which isn't brought
    // back below 360.
    EXPECT_FLOAT_EQ(blendAngle(350, 20, 0.5f), 365);
    EXPECT_FLOAT_EQ(angleDifference(10, 350), -20);
    EXPECT_FLOAT_EQ(turnTowards(350, 20, 10), 360);
    EXPECT_EQ(moveTowards(Vec3(0), Vec3(0, 0, 1), 2), Vec3(0, 0, 1));
}

TEST(Colours, KeepWhatGlowsAndTurnLinear) {
    EXPECT_EQ(blend(Colour::black, Colour(4, 0, 0), 0.5f), Colour(2, 0, 0));
    // Up to 1 the sRGB curve applies (0.5 gives 0.214), above it a power of 2.2 (2 gives 4.595).
    // Alpha stays as it is.
    const Colour linear = Colour(0.5f, 1, 2, 0.5f).linear();
    EXPECT_NEAR(linear.r, 0.214f, 1e-3f);
    EXPECT_EQ(linear.g, 1);
    EXPECT_NEAR(linear.b, 4.595f, 1e-3f);
    EXPECT_EQ(linear.a, 0.5f);
}

TEST(Curve, HoldsItsEndsAndDefaultsToTheStraightLine) {
    EXPECT_FLOAT_EQ(Curve()(0.3f), 0.3f);
    EXPECT_FLOAT_EQ(Curve()(7), 1);
    const Curve curve = Curve::through({{1, 10}, {2, 20}, {4, 0}});
    EXPECT_FLOAT_EQ(curve(0), 10);
    EXPECT_FLOAT_EQ(curve(1.5f), 15);
    EXPECT_FLOAT_EQ(curve(3), 10);
    EXPECT_FLOAT_EQ(curve(9), 0);
}

TEST(Random, StaysInItsRangesAndRepeatsWithItsSeed) {
    Random a(7), b(7);
    bool low = false, high = false;
    for (int i = 0; i < 1000; ++i) {
        const int whole = a.range(-1, 2);
        // Both generators have to make the same calls in the same order, or their sequences would
        // drift apart.
        EXPECT_EQ(whole, b.range(-1, 2));
        EXPECT_TRUE(whole >= -1 && whole < 2);
        low = low || whole == -1;
        high = high || whole == 1;
        const float real = a.range(2.0f, 3.0f);
        EXPECT_EQ(real, b.range(2.0f, 3.0f));
        EXPECT_TRUE(real >= 2 && real <= 3);
    }
    EXPECT_TRUE(low && high);
    // An empty range gives its lower end.
    EXPECT_EQ(a.range(5, 5), 5);
}

}  // namespace
