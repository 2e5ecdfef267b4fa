#include "presentation/VictoryDance.h"

#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"

namespace warren {
namespace {

TEST_F(LevelViewFixture, TheWinnerDancesOnThePortalUntilTheNextRound) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    VictoryDance& dance = levelView.Owner().AddComponent<VictoryDance>();
    dance.Watch(levelView, camera);
    Build({"R.E"});
    RunFrames(30);
    for (int step = 0; step < 2; ++step) {
        EXPECT_FALSE(dance.IsPlaying());
        ASSERT_TRUE(game.Move(Direction::East));
        RunFrames(30);
    }
    ASSERT_EQ(Result(), EndResult::Win);
    EXPECT_TRUE(dance.IsPlaying());
    EXPECT_EQ(camera.PlaceOfRabbit(), (Vector2{2.5f, 0.5f}));

    game.Manager().ResetEnvironment({.randomSeed = 1});
    EXPECT_FALSE(dance.IsPlaying());
}

} // namespace
} // namespace warren
