#include "engine/sprites/SpriteAnimationFile.h"

#include "engine/Reproducible.h"

#include <gtest/gtest.h>

namespace warren {

namespace {

SpriteAnimationConfig MakeConfig() {
    SpriteAnimation idle;
    idle.name = "s_idle";
    idle.duration = 1.2f;
    idle.framesCount = 3;
    idle.frameSpriteNamesByLayerIndex = {{0, {"edge"}}, {2, {"foam_0", "-", "foam_1"}}};
    idle.offsetBySpriteNameBySkinName = {{"snow", {{"edge", {100, -50}}}}, {"hell", {}}};
    idle.offsetBySpriteName = {{"edge", {4, 8}}, {"foam_1", {-1, 0.5f}}};
    idle.timePerFrame = 0.4f;
    SpriteAnimation still;
    still.name = std::string(300, 'x'); // long enough for a length prefix of two bytes
    still.frameSpriteNamesByLayerIndex = {{0, {"edge"}}};
    return {"ground",
            {{2}, {-7}, {4}},
            {idle, still},
            {{"snow", {SpriteAnimationFile::SpriteSheetResourcePath("ground", "snow", 1, 10)}}, {"hell", {}}}};
}

void Append(std::string& bytes, std::initializer_list<int> more) {
    for (const int byte : more)
        bytes += static_cast<char>(byte);
}

} // namespace

TEST(SpriteAnimationFile, ReadsWhatItWrites) {
    const SpriteAnimationConfig config = MakeConfig();
    const auto read = SpriteAnimationFile::Read(SpriteAnimationFile::Write(config));
    ASSERT_TRUE(read) << read.Error();
    EXPECT_EQ(*read, config);
    EXPECT_EQ(read->animations[0].GetMaxLayerFramesCount(), 3);
    EXPECT_EQ(read->spriteSheetResourcePathsBySkin.at("snow")[0], "Sprites/BakedAnimations/ground/ground_snow_1_10");
}

// The expected bytes were written by hand from the description of the format, to ensure that other programs can read
// it.
TEST(SpriteAnimationFile, WritesTheHeaderOfTheFormat) {
    std::string expected;
    Append(expected, {0, 1, 0, 0, 0, 255, 255, 255, 255, 1, 0, 0, 0, 0, 0, 0, 0}); // record of the header
    Append(expected, {12, 2, 0, 0, 0, 70}); // record of the library, which gets the id 2
    expected += "Pellmont.DAReru, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
    Append(expected, {5, 1, 0, 0, 0, 52}); // record of the first object, which gets the id 1
    expected += "DAReru.Utility.SpriteAnimation.SpriteAnimationConfig";
    Append(expected, {4, 0, 0, 0, 10});
    expected += "entityName";
    const std::string written = SpriteAnimationFile::Write(MakeConfig());
    EXPECT_EQ(written.substr(0, expected.size()), expected);
    EXPECT_EQ(written.back(), 11);
}

// Other programs may write a null instead of an empty name.
TEST(SpriteAnimationFile, ReadsANullAsAFrameWithoutASprite) {
    std::string bytes = SpriteAnimationFile::Write(MakeConfig());
    const size_t text = bytes.find("\x01-"); // the text "-"; the type and id of its record come before it
    ASSERT_EQ(bytes[text - 5], 6);
    for (const std::string& null : {std::string("\x0a"), std::string("\x0d\x01"), std::string("\x0e\x01\0\0\0", 5)}) {
        std::string others = bytes;
        const auto read = SpriteAnimationFile::Read(others.replace(text - 5, 7, null));
        ASSERT_TRUE(read) << read.Error();
        EXPECT_EQ(*read, MakeConfig());
    }
}

TEST(SpriteAnimationFile, RefusesIncompleteFiles) {
    const std::string whole = SpriteAnimationFile::Write(MakeConfig());
    for (size_t size = 0; size < whole.size(); size += 3)
        EXPECT_FALSE(SpriteAnimationFile::Read(std::string_view(whole).substr(0, size))) << size;
    EXPECT_FALSE(SpriteAnimationFile::Read(whole + "x"));

    std::string other = whole;
    other.replace(other.find("SpriteAnimationConfig"), 21, "SpriteAnimationStrong");
    EXPECT_FALSE(SpriteAnimationFile::Read(other));

    SpriteAnimationConfig withoutFrames = MakeConfig();
    withoutFrames.animations[0].frameSpriteNamesByLayerIndex.clear();
    EXPECT_FALSE(SpriteAnimationFile::Read(SpriteAnimationFile::Write(withoutFrames)));
}

// Damaged data must be refused or read as something else, but never cause a crash or take long.
TEST(SpriteAnimationFile, SurvivesDamage) {
    const std::string whole = SpriteAnimationFile::Write(MakeConfig());
    Random random(7);
    const auto pick = [&random](size_t count) { return static_cast<size_t>(random.Next(static_cast<int32_t>(count))); };
    int refusedCount = 0;
    for (int round = 0; round < 2000; ++round) {
        std::string damaged = whole;
        for (size_t i = pick(4) + 1; i > 0; --i) {
            const size_t position = pick(damaged.size());
            if (pick(3) == 0)
                damaged.erase(position, pick(9));
            else
                damaged[position] = static_cast<char>(pick(2) ? pick(256) : 14 + pick(4));
        }
        refusedCount += SpriteAnimationFile::Read(damaged) ? 0 : 1;
    }
    EXPECT_GT(refusedCount, 1000);
}

} // namespace warren
