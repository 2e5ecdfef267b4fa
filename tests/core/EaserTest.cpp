/*
 * Checks the easing curves as plain functions first, then the easers that add elapsed time and a
 * range of values to them. An easer collects ticks in its update call, divides them by its
 * duration and passes the progress through its curve. The expected values depend on the order of
 * the updates, since each one starts from the time left by the one before.
 */
#include "core/Easer.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(Easing, Curves) {
    const std::pair<EaseFunction, float> atHalf[] = {
        {EaseFunction::Linear, 0.5f},
        {EaseFunction::QuadraticIn, 0.25f},
        {EaseFunction::QuadraticOut, 0.75f},
        {EaseFunction::QuadraticInOut, 0.5f},
        {EaseFunction::CubicIn, 0.125f},
        {EaseFunction::CubicOut, 0.875f},
        {EaseFunction::CubicInOut, 0.5f},
        {EaseFunction::SinusoidalIn, 0.29289323f},
        {EaseFunction::SinusoidalOut, 0.70710677f},
        {EaseFunction::SinusoidalInOut, 0.5f},
    };
    for (const auto& [function, expected] : atHalf) {
        EXPECT_NEAR(Easing::ApplyEaseToProgress(0.5f, function), expected, 1e-7) << static_cast<int>(function);
        EXPECT_EQ(Easing::ApplyEaseToProgress(0, function), 0) << static_cast<int>(function);
        EXPECT_EQ(Easing::ApplyEaseToProgress(1, function), 1) << static_cast<int>(function);
    }
    // Linear lets progress beyond 1 through, which the extrapolation of VectorEaser relies on. A
    // value that names no curve limits it to 0 to 1 instead.
    EXPECT_EQ(Easing::ApplyEaseToProgress(1.5f, EaseFunction::Linear), 1.5f);
    EXPECT_EQ(Easing::ApplyEaseToProgress(1.5f, static_cast<EaseFunction>(10)), 1);
    EXPECT_EQ(Easing::ApplyEaseToProgress(-0.2f, static_cast<EaseFunction>(-1)), 0);
}

TEST(Easer, ContinuesAfterItsEnd) {
    Easer easer(10, EaseFunction::Linear);
    EXPECT_EQ(easer.UpdateProgress(3), 0.3f);
    EXPECT_EQ(easer.UpdateProgress(3), 0.6f);
    EXPECT_EQ(easer.UpdateProgress(3), 0.9f);
    EXPECT_EQ(easer.UpdateProgress(3), 1);
    // The returned progress stops at 1, but the elapsed time goes on to 12 of 10 ticks, hence -2.
    EXPECT_EQ(easer.TicksUntilComplete(), -2);

    easer.Reset();
    EXPECT_EQ(easer.UpdateProgress(5), 0);
    EXPECT_EQ(easer.elapsed, 0);
    EXPECT_TRUE(easer.IsComplete());
}

TEST(Easer, HalfwayRoundsToEven) {
    // Half of 25 is 12.5 and half of 27 is 13.5; rounding to even gives 12 and 14. The check is
    // true at that one tick only, not from then on.
    for (const auto& [duration, halfway] : {std::pair{25, 12}, {27, 14}}) {
        Easer easer(static_cast<float>(duration), EaseFunction::Linear);
        for (int tick = 1; tick <= duration; ++tick) {
            easer.UpdateProgress(1);
            EXPECT_EQ(easer.IsHalfwayComplete(), tick == halfway) << tick << " of " << duration;
        }
    }
}

TEST(FloatEaser, GoesThroughTheMiddle) {
    FloatEaser third(0, 1, 3, EaseFunction::Linear);
    EXPECT_EQ(third.Update(1), 0.3333f);
    EXPECT_EQ(third.Update(1), 0.6667f);
    EXPECT_EQ(third.Update(1), 1);

    // The middle value is reached at half the progress, so 0.25 is halfway from 1 to 1.2.
    const FloatEaser bump(1, 1.2f, 1, 4, EaseFunction::Linear);
    EXPECT_EQ(bump.ValueAtProgress(0.25f), 1.1f);
    EXPECT_EQ(bump.ValueAtProgress(0.5f), 1.2f);
    EXPECT_EQ(bump.ValueAtProgress(0.75f), 1.1f);
}

TEST(VectorEaser, ExtrapolatesItsPosition) {
    VectorEaser easer({0, 0, 0}, {0, 10, 0}, 10, EaseFunction::Linear);
    EXPECT_EQ(easer.Update(1), (Vector3{0, 1, 0}));
    // The offset counts from the current time, here 1 tick, and does not move the easer: the later
    // update by 9 ends exactly at 10.
    EXPECT_EQ(easer.FuturePosition(-1), (Vector3{0, 0, 0}));
    EXPECT_EQ(easer.FuturePosition(10), (Vector3{0, 11, 0}));
    EXPECT_EQ(easer.Direction(), Direction::North);
    EXPECT_EQ(easer.Distance(), 10);
    EXPECT_EQ(easer.Update(9), easer.end);

    easer.easeFunction = EaseFunction::QuadraticOut;
    // At 12 of 10 ticks the progress is 1.2, and the curve has turned back: 1 - (1 - 1.2)² = 0.96.
    EXPECT_FLOAT_EQ(easer.FutureEasedProgress(2), 0.96f);
}

} // namespace
} // namespace warren
