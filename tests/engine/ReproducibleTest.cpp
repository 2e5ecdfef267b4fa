#include "engine/Reproducible.h"

#include <gtest/gtest.h>

#include <limits>

namespace warren {
namespace {

// These values are stored in levels and replays. If this test fails, fix the code, not the values.
TEST(Reproducible, GoldenValues) {
    EXPECT_EQ(StringHash(""), static_cast<int32_t>(2166136261u));
    EXPECT_EQ(StringHash("a"), static_cast<int32_t>(0xE40C292Cu));
    EXPECT_EQ(StringHash("foobar"), static_cast<int32_t>(0xBF9CF968u));
    EXPECT_EQ(StringHash(std::string_view("a\0b", 3)), StringHash("a"));

    SequenceHash hash;
    EXPECT_EQ(hash.Value(), 0);
    hash.Add(1);
    hash.Add(2);
    EXPECT_EQ(hash.Value(), (17 * 31 + 1) * 31 + 2);

    EXPECT_EQ(FloatHash(1.5f), 1069547520);
    EXPECT_EQ(FloatHash(-2.25f), -1072693248);
    EXPECT_EQ(FloatHash(-0.0f), 0);
    EXPECT_EQ(FloatHash(std::numeric_limits<float>::quiet_NaN()), 2139095040);

    Random random(42);
    EXPECT_EQ(random.Next(), 3270867926u);
    EXPECT_EQ(random.Next(), 1795671209u);
    EXPECT_EQ(random.Next(), 1924641435u);
    EXPECT_EQ(random.Next(62), 27);
    EXPECT_EQ(random.Next(62), 49);
}

} // namespace
} // namespace warren
