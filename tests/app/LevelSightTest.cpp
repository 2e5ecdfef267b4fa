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

TEST(LevelSightTest, AWayOutThatIsFarIsShownUntilTheRabbitIsOnItsWay) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    auto program = Program::Open({.title = "Test", .width = 390, .height = 844, .isOffscreen = true});
    ASSERT_TRUE(program) << program.Error();
    (*program)->framesPerPicture = 16;
    KeepGraphicsDriverLoaded();
    const auto definition = DrawLevel({"R..............E"});
    const auto level = std::make_shared<Level>();
    level->gridSize = definition->gridSize;
    level->jsonDefinition = definition->ToJson();
    LevelPlay play(**program);
    ASSERT_FALSE(play.Begin(level));
    play.RevealWithWayOut();

    const auto run = [&](int ticks) {
        while (ticks-- > 0)
            (*program)->RunFrame(MainLoop::FixedDelta);
    };
    const auto columns = [&play] {
        const View view = play.Stage().Camera().GetView();
        return 2 * view.halfHeight * view.aspect;
    };
    run(1);
    EXPECT_GT(columns(), 16);
    while (!play.Game().Manager().ShouldAcceptPlayerInput())
        run(1);
    EXPECT_GT(columns(), 16) << "nobody has to wait for it";
    play.Game().Move(Direction::East);
    run(12);
    EXPECT_LT(columns(), 14.1f);

    play.BeginAgain();
    run(1);
    EXPECT_LT(columns(), 14.1f) << "he knows it now";
}

} // namespace
} // namespace warren
