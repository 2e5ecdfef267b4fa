// What a player sees of a level, on a phone that is held upright and elsewhere.

#include "GraphicsDriver.h"

#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/camera/ZBCamera.h"
#include "shell/Program.h"
#include "shell/levels/LevelPlay.h"
#include "shell/levels/LevelSight.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {
namespace {

constexpr Screen UprightScreens[] = {{.width = 390, .height = 844},
                                     {.width = 360, .height = 640},
                                     {.width = 768, .height = 1024},
                                     {.width = 1170, .height = 2532, .pixelsPerPoint = 3}};

float AspectOf(const Screen& screen) {
    return static_cast<float>(screen.width) / static_cast<float>(screen.height);
}

TEST(LevelSightTest, AnUprightScreenShowsEveryLevelOfTheKingdomWholeAndBesideTheButtons) {
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        ASSERT_FALSE(Resources::Read(name, json));
        const Vector2 size = FromJson<Level>(json)->gridSize.ToVector2();
        for (const Screen& screen : UprightScreens) {
            const LevelSight sight = LevelSight::Of(size + Vector2{1, 1}, screen, AspectOf(screen));
            EXPECT_GE(sight.usual * AspectOf(screen), size.x) << name << " on " << screen.width;
            EXPECT_GE(sight.usual * (1 - 2 * sight.covered), size.y) << name << " on " << screen.width;
        }
    }
}

TEST(LevelSightTest, AWideScreenShowsEveryLevelOfTheKingdomUpToTheTopOfItsWalls) {
    constexpr float Wall = 0.5f; // so much higher than its tile
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        ASSERT_FALSE(Resources::Read(name, json));
        const Vector2 size = FromJson<Level>(json)->gridSize.ToVector2();
        for (const Screen& screen : {Screen{.width = 1280, .height = 720}, Screen{.width = 844, .height = 390}}) {
            const LevelSight sight = LevelSight::Of(size + Vector2{1, 1}, screen, AspectOf(screen));
            EXPECT_GT(sight.usual / 2, size.y / 2 + Wall) << name << " on " << screen.width;
            EXPECT_GE(sight.usual * AspectOf(screen), size.x) << name << " on " << screen.width;
        }
    }
}

TEST(LevelSightTest, FromAfarOneSeesAsMuchAsCanBeRecognised) {
    const auto fromAfar = [](Vector2 room, const Screen& screen) {
        return LevelSight::Of(room, screen, AspectOf(screen)).fromAfar;
    };
    const Screen phone = UprightScreens[0];
    const Screen denser = UprightScreens[3];
    const Screen wide{.width = 1280, .height = 720};
    EXPECT_FLOAT_EQ(fromAfar({20, 12}, phone) * AspectOf(phone), 20) << "the whole of a lobby";
    EXPECT_FLOAT_EQ(fromAfar({100, 100}, phone), 844 / 17.f);
    EXPECT_FLOAT_EQ(fromAfar({100, 100}, denser), 844 / 17.f);
    EXPECT_FLOAT_EQ(fromAfar({8, 8}, wide), 15) << "a step back, though there is no more to see";
    EXPECT_FLOAT_EQ(fromAfar({30, 30}, wide), 30);
}

struct PlayOnAPhone : testing::Test {
    std::unique_ptr<Program> program;
    std::optional<LevelPlay> play;

    void Begin(const std::vector<std::string>& rows) {
        ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
        auto opened = Program::Open({.title = "Test", .width = 390, .height = 844, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        program->framesPerPicture = 16;
        KeepGraphicsDriverLoaded();
        const auto definition = DrawLevel(rows);
        const auto level = std::make_shared<Level>();
        level->gridSize = definition->gridSize;
        level->jsonDefinition = definition->ToJson();
        play.emplace(*program);
        ASSERT_FALSE(play->Begin(level));
        play->RevealWithWayOut();
        Run(1);
    }

    void Run(int ticks) const {
        while (ticks-- > 0)
            program->RunFrame(MainLoop::FixedDelta);
    }

    float Columns() const {
        const View view = play->Stage().Camera().GetView();
        return 2 * view.halfHeight * view.aspect;
    }
};

TEST_F(PlayOnAPhone, AWayOutThatIsFarIsShownUntilTheRabbitIsOnItsWay) {
    Begin({"R..............E"});
    EXPECT_GT(Columns(), 16);
    while (!play->Game().Manager().ShouldAcceptPlayerInput())
        Run(1);
    EXPECT_GT(Columns(), 16) << "nobody has to wait for it";
    play->Game().Move(Direction::East);
    Run(12);
    EXPECT_LT(Columns(), 14.1f);

    play->BeginAgain();
    Run(1);
    EXPECT_LT(Columns(), 14.1f) << "he knows it now";
}

TEST_F(PlayOnAPhone, TheLandFillsTheScreenHoweverLargeItsGridIs) {
    std::vector<std::string> rows(15, std::string(15, ' '));
    rows[12] = "      R.......E";
    Begin(rows);
    EXPECT_FLOAT_EQ(Columns(), 9.5f);
    EXPECT_FLOAT_EQ(play->Stage().Camera().GetView().center.x, 10.5f);
    EXPECT_FLOAT_EQ(play->Stage().Camera().GetView().center.y, 2.5f);
}

} // namespace
} // namespace warren
