/*
 * Draws cards of a level into small images and judges them by their pixels. The fixture opens an
 * offscreen program and reads one level, which the cards share. One test keeps a still picture
 * while live cards run and close beside it; the other replaces the scene under an open card and
 * closes the card afterwards.
 */
#include "GraphicsDriver.h"
#include "InProject.h"

#include "engine/RecordFile.h"
#include "presentation/LevelCard.h"
#include "shell/Program.h"

#include <gtest/gtest.h>

#include <set>

namespace warren {
namespace {

struct LevelCardTest : testing::Test {
    std::unique_ptr<Program> program;
    std::shared_ptr<Level> level;

    void SetUp() override {
        auto opened = Program::Open({.title = "Test", .width = 160, .height = 90, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        KeepGraphicsDriverLoaded();
        auto read = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
        ASSERT_TRUE(read) << read.Error();
        level = std::make_shared<Level>(std::move(*read));
    }

    // Starts from opaque black in a new target each time, so two images of an unchanged sprite are
    // equal pixel by pixel.
    Image Draw(const Sprite& picture) {
        const RenderTexture target(64, 64);
        program->GetRenderer().SetTarget(&target);
        program->GetRenderer().Clear({0, 0, 0, 1});
        DrawList list;
        list.Add(picture, {}, {});
        program->GetRenderer().Draw(list, {{}, 0.5f, 1});
        return target.Read();
    }

    static size_t ColorCount(const Image& image) {
        std::set<uint32_t> colors;
        // Packs red, green and blue into one number, for example 1, 2, 3 into 0x010203. Alpha is
        // left out.
        for (const Pixel& pixel : image.pixels)
            colors.insert(uint32_t(pixel.r) << 16 | uint32_t(pixel.g) << 8 | pixel.b);
        return colors.size();
    }
};

TEST_F(LevelCardTest, SeveralLiveSideBySideAndAStillOneOutlivesItsLevel) {
    const auto still = LevelCard::DrawStill(program->GetRenderer(), program->GetMedia(), level, 64, 64);
    ASSERT_TRUE(still) << still.Error();
    const Image before = Draw(*still);
    EXPECT_GT(ColorCount(before), 100u);

    std::vector<std::unique_ptr<LevelCard>> cards;
    for (int i = 0; i < 3; ++i) {
        auto card = LevelCard::Open(program->GetScene(), program->GetMedia(), level,
                                    {.width = 64, .height = 64, .hasWeather = i == 1});
        ASSERT_TRUE(card) << card.Error();
        cards.push_back(std::move(*card));
    }
    for (int frame = 0; frame < 30; ++frame)
        ASSERT_TRUE(program->RunFrame(MainLoop::FixedDelta));
    // Closes one card while the others are live. They must still draw a full picture afterwards.
    cards.erase(cards.begin());
    ASSERT_TRUE(program->RunFrame(MainLoop::FixedDelta));
    for (const auto& card : cards) {
        card->Update(program->GetRenderer());
        EXPECT_GT(ColorCount(Draw(card->Picture())), 100u);
    }
    EXPECT_EQ(Draw(*still).pixels, before.pixels);
}

TEST_F(LevelCardTest, AReplacedSceneMayTakeALevelAlong) {
    auto card = LevelCard::Open(program->GetScene(), program->GetMedia(), level, {});
    ASSERT_TRUE(card) << card.Error();
    program->GetScene().ReplaceWith([](Scene&) {});
    ASSERT_TRUE(program->RunFrame(MainLoop::FixedDelta));
    // Overwriting the result destroys the card, after the scene it was opened in has been
    // replaced.
    card = Failure{"closed"};
    EXPECT_TRUE(program->RunFrame(MainLoop::FixedDelta));
    EXPECT_TRUE(program->GetScene().Roots().empty());
}

} // namespace
} // namespace warren
