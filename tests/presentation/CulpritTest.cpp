/*
 * Checks that a lost round shows what destroyed the rabbit. The camera moves closer, the
 * responsible entity blinks and is drawn in front, and an arrow stays visible where it struck.
 * Culprit connects the level view with the camera, so both are set up before the level is built. A
 * reset must undo the changes, as the first test verifies.
 */
#include "presentation/Culprit.h"

#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"
#include "simulation/DestroySystem.h"
#include "simulation/entities/destruction/ProjectileComponent.h"

#include <cmath>

namespace warren {
namespace {

TEST_F(LevelViewFixture, WhoeverLosesSeesByWhat) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    // The room is exactly as large as the level, so the spikes at its right end lie at the edge.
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
    // The spikes have their centre at x = 7.5, and the camera must get near it although the room
    // ends at 8.
    EXPECT_LT(std::abs(close.center.x - 7.5f), 1.5f) << "beyond the edge, too";
    bool hasBlinked = false;
    // Blinking needs to be dark in only one of the frames, but the spikes that did nothing must
    // stay white in all of them.
    for (int frame = 0; frame < 16; ++frame) {
        RunFrames(1);
        hasBlinked = hasBlinked || levelView.FindView(*Entity("t"))->tint.g < 0.6f;
        EXPECT_EQ(levelView.FindView(*Entity("s"))->tint, White);
    }
    EXPECT_TRUE(hasBlinked);

    EXPECT_GT(levelView.FindView(*Entity("t"))->Order().layer, static_cast<int32_t>(SortingLayer::Default))
        << "over what is left of the rabbit";

    game.Manager().ResetEnvironment({});
    RunFrames(60);
    // Looks the view up again, because the reset may have replaced it.
    const EntityView& inNextRound = *levelView.FindView(*Entity("t"));
    EXPECT_EQ(inNextRound.tint, White);
    EXPECT_EQ(inNextRound.size, 1);
    EXPECT_FALSE(inNextRound.layer);
}

TEST_F(LevelViewFixture, AnArrowStaysWhereItStruckUntilTheRoundBeginsAgain) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    levelView.Owner().AddComponent<Culprit>().Watch(levelView, camera);
    const LevelEntity* arrow = nullptr;
    // Remembers the destroyer rather than the victim, which is how the test gets hold of the
    // arrow.
    const Subscription deaths = game.Environment().destroySystem->onEntityWillDestroy.Add(
        [&](const LevelEntity* destroyer, const LevelEntity&) { arrow = destroyer; });
    Build({"t...", "...R"}, {{'t', "turret_metal_arrow"}}, [&](LevelDefinition&) {
        Object("t")->rotationalMovement.emplace();
        Object("t")->rotationalMovement->speed = 2;
    });
    RunFrames(20);
    // Brings the rabbit into the row of the turning turret, so that an arrow can hit it at about x
    // = 3.5.
    ASSERT_TRUE(game.Move(Direction::North));
    for (int frame = 0; frame < 200 && Result() != EndResult::Lose; ++frame)
        RunFrames(1);
    ASSERT_TRUE(arrow && arrow->projectileComponent);
    // The arrow must still have a view some time after the hit, close to where the rabbit was.
    RunFrames(15);
    EXPECT_LT(std::abs(levelView.FindView(*arrow)->Center().x - 3.5f), 0.9f);
}

} // namespace
} // namespace warren
