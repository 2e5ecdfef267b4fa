#include "presentation/Culprit.h"

#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"

#include <cmath>

namespace warren {
namespace {

TEST_F(LevelViewFixture, WhoeverLosesSeesByWhat) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    camera.room = {0, 0, 8, 1};
    levelView.Owner().AddComponent<Culprit>().Watch(levelView, camera);
    Build({"s.....Rt"}, {{'s', "spikes_metal"}, {'t', "spikes_metal"}});
    camera.JumpToTarget();
    const View usual = camera.GetView();
    RunFrames(20);
    ASSERT_TRUE(game.Move(Direction::East));
    while (Result() != EndResult::Lose)
        RunFrames(1);
    RunFrames(5);

    const View close = camera.GetView();
    EXPECT_LT(close.halfHeight, usual.halfHeight);
    EXPECT_LT(std::abs(close.center.x - 7.5f), 1.5f) << "beyond the edge, too";
    bool hasBlinked = false;
    for (int frame = 0; frame < 8; ++frame) {
        RunFrames(1);
        hasBlinked = hasBlinked || levelView.FindView(*Entity("t"))->tint.g < 0.6f;
        EXPECT_EQ(levelView.FindView(*Entity("s"))->tint, White);
    }
    EXPECT_TRUE(hasBlinked);

    game.Manager().ResetEnvironment({});
    RunFrames(60);
    EXPECT_EQ(levelView.FindView(*Entity("t"))->tint, White);
}

} // namespace
} // namespace warren
