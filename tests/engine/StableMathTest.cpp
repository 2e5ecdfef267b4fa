/*
 * Holds StableMath to two standards: exact bits for a few chosen values, and closeness to the
 * standard library over a wide range. The first keeps results reproducible, the second shows that
 * they are right. Rounding and conversion to integers are tested at ties, at the limits of their
 * types and with values that are not finite.
 */
#include "engine/StableMath.h"

#include <gtest/gtest.h>

#include <limits>

namespace warren {
namespace {

// Replays depend on the exact bits of these values. If this test fails, fix the code, not the values.
TEST(StableMath, GoldenValues) {
    // Hexadecimal literals state a double exactly, without rounding from decimal. The columns are
    // angle, sine and cosine.
    const double angles[][3] = {
        {0, 0, 1},
        {0.5, 0x1.eaee8744b05fp-2, 0x1.c1528065b7d5p-1},
        {-2, -0x1.d18f6ead1b446p-1, -0x1.aa22657537205p-2},
        {3, 0x1.210386db6d55bp-3, -0x1.fae04be85e5d2p-1},
        {100, -0x1.03425b78c4db8p-1, 0x1.b981dbf665fep-1},
    };
    for (const auto& [angle, sine, cosine] : angles) {
        EXPECT_EQ(StableMath::Sin(angle), sine) << angle;
        EXPECT_EQ(StableMath::Cos(angle), cosine) << angle;
    }

    const double cosines[][2] = {
        {1, 0},
        {0.75, 0x1.720a392c1d955p-1},
        {0.25, 0x1.51700e0c14b25p+0},
        {0, 0x1.921fb54442d18p+0},
        {-0.5, 0x1.0c152382d7366p+1},
        {-1, 0x1.921fb54442d18p+1},
    };
    for (const auto& [cosine, angle] : cosines)
        EXPECT_EQ(StableMath::Acos(cosine), angle) << cosine;
}

TEST(StableMath, IsAccurate) {
    double worstSin = 0, worstCos = 0, worstAcos = 0;
    for (int i = -200000; i <= 200000; ++i) {
        // The angles reach about 146 radians both ways, or some 23 full turns. The same counter
        // divided by 200000 covers -1 to 1 for Acos.
        const double angle = i * 0.000731;
        worstSin = std::max(worstSin, std::abs(StableMath::Sin(angle) - std::sin(angle)));
        worstCos = std::max(worstCos, std::abs(StableMath::Cos(angle) - std::cos(angle)));
        const double cosine = i / 200000.0;
        worstAcos = std::max(worstAcos, std::abs(StableMath::Acos(cosine) - std::acos(cosine)));
    }
    EXPECT_LT(worstSin, 3e-16);
    EXPECT_LT(worstCos, 3e-16);
    EXPECT_LT(worstAcos, 5e-16);
    EXPECT_NEAR(StableMath::Sin(999999.5), std::sin(999999.5), 3e-16);
    // Precision is lost for huge angles, so the tolerance is much wider here.
    EXPECT_NEAR(StableMath::Cos(-1e9), std::cos(-1e9), 1e-6);
    EXPECT_TRUE(std::isnan(StableMath::Acos(1.5)));
    EXPECT_TRUE(std::isnan(StableMath::Sin(std::numeric_limits<double>::infinity())));
}

TEST(StableMath, RoundsHalfToEven) {
    // 0.49999999999999994 is the largest double below 0.5. Adding 0.5 and rounding down would
    // wrongly give 1, because the sum itself rounds up.
    const double cases[][2] = {{0.5, 0},      {1.5, 2},
                               {2.5, 2},      {-0.5, 0},
                               {-1.5, -2},    {0.49999999999999994, 0},
                               {-2.6, -3},    {0x1p51 + 0.5, 0x1p51},
                               {1e300, 1e300}};
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(StableMath::RoundHalfToEven(value), expected) << value;
    // -0.0 equals 0.0, so the comparisons above cannot tell them apart.
    EXPECT_FALSE(std::signbit(StableMath::RoundHalfToEven(-0.2)));
}

TEST(StableMath, ToIntIsLimited) {
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    constexpr int32_t Least = std::numeric_limits<int32_t>::min();
    constexpr int32_t Greatest = std::numeric_limits<int32_t>::max();
    EXPECT_EQ(StableMath::ToInt(-3.9), -3);
    EXPECT_EQ(StableMath::ToInt(2147483646.9), 2147483646);
    // A plain cast is undefined for values beyond the range of the integer, so these are clamped.
    EXPECT_EQ(StableMath::ToInt(Infinity), Greatest);
    EXPECT_EQ(StableMath::ToInt(-3e9), Least);
    EXPECT_EQ(StableMath::ToInt(std::numeric_limits<double>::quiet_NaN()), Least);
}

} // namespace
} // namespace warren
