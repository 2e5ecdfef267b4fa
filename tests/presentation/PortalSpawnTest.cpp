/*
 * Plays the animation in which the rabbit steps out of a portal, and checks it by its two
 * callbacks, by the hidden figure and by what the portal draws. The fixture counts the callbacks,
 * and the tests run frames until the animation ends by itself or is cut short by a move.
 */
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/PortalSpawnComponent.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {
namespace {

struct PortalSpawnTest : LevelViewFixture {
    int exits = 0;
    int ends = 0;

    // Looks the component up on each call by way of the local player, so a level with a rabbit
    // must have been built before.
    template<class T> T& OfRabbit() {
        return *levelView.FindView(*game.Environment().localPlayer)->Owner().GetComponent<T>();
    }
    bool IsPortalDrawn() {
        DrawList list;
        OfRabbit<PortalSpawnComponent>().Draw(list);
        return !list.Vertices().empty();
    }
    void Play() {
        OfRabbit<PortalSpawnComponent>().PlaySpawnAnimation([this] { ++exits; }, [this] { ++ends; });
    }
};

TEST_F(PortalSpawnTest, TheRabbitStepsOutAndThePortalCloses) {
    Build({"R.."});
    for (int show = 1; show <= 2; ++show) {
        Play();
        EXPECT_TRUE(OfRabbit<FigureComponent>().isHidden);
        // Waits for the callback and not for a fixed number of frames, so the portal is examined
        // in the very frame in which the animation ends.
        while (ends < show)
            RunFrames(1);
        EXPECT_TRUE(IsPortalDrawn()) << "the portal must still be closing when the rabbit has stepped out";
        RunFrames(20);
        EXPECT_FALSE(IsPortalDrawn());
        EXPECT_EQ(exits, show);
        EXPECT_EQ(ends, show);
        EXPECT_FALSE(OfRabbit<FigureComponent>().isHidden);
        EXPECT_FALSE(OfRabbit<PortalSpawnComponent>().IsPlaying());
    }
}

TEST_F(PortalSpawnTest, ThePortalMovesWithItsGround) {
    Build({"R     "}, {},
          [this](LevelDefinition&) { Object("ground[0, 0]")->positionalMovement.emplace(Coordinate(4, 0)).speed = 3; });
    Play();
    RunFrames(25);
    // Measured relative to the ground, the portal must stay where it is while the ground travels.
    const float before = MiddleOnGround(OfRabbit<PortalSpawnComponent>(), "ground[0, 0]");
    RunFrames(15);
    // Makes sure that the ground has moved far enough for a portal left behind to be noticed.
    ASSERT_GT(Entity("ground[0, 0]")->WorldCenter().x, 0.7f);
    EXPECT_NEAR(MiddleOnGround(OfRabbit<PortalSpawnComponent>(), "ground[0, 0]"), before, 0.1f);
}

TEST_F(PortalSpawnTest, AMoveEndsTheAnimation) {
    Build({"R.."});
    RunFrames(30);
    Play();
    RunFrames(5);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(2);
    // A move skips the exit callback, but the end is still reported and the figure is shown again.
    EXPECT_EQ(exits, 0);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(OfRabbit<FigureComponent>().isHidden);
}

} // namespace
} // namespace warren
