/*
 * Measures how many ticks animations take, at normal speed and in slow time. Each test builds a
 * tiny level, advances it by ticks and asks the figure of one entity how far it is. The speed is
 * set through SetSyncedDeltaTicks, where 1 stands for slow time.
 */
#include "simulation/LevelFixture.h"

#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

namespace warren {
namespace {

struct AnimationTest : LevelFixture {
    // Gives 0 if the entity has already spawned. The limit of 100 lets a spawn that doesn't end
    // fail the comparison instead of hanging the test.
    int TicksUntilSpawned(const LevelEntity& entity) {
        int ticks = 0;
        for (; !entity.skeletonAnimationComponent->HasCompletedSpawn() && ticks < 100; ++ticks)
            Tick();
        return ticks;
    }
};

TEST_F(AnimationTest, SpawnAnimationPlaysAtDoubleSpeed) {
    Build({"R...#"});
    Tick(20);
    const int length = EntityAnimationExtensions::AnimationDurationInTicks(*Entity("#"), "spawn");
    ASSERT_GT(length, 0);
    EXPECT_EQ(TicksUntilSpawned(*game.Environment().AddLevelEntity("wall_metal", {2, 0})), length / 2);
    game.Environment().SetSyncedDeltaTicks(1);
    EXPECT_EQ(TicksUntilSpawned(*game.Environment().AddLevelEntity("wall_metal", {3, 0})), length);
    // Slow time is still set from the step above, and build mode must not change the length any
    // further.
    game.Environment().isBuildMode = true;
    EXPECT_EQ(TicksUntilSpawned(*game.Environment().AddLevelEntity("wall_metal", {1, 0})), length);
}

TEST_F(AnimationTest, SpawningEndsOnce) {
    Build({"R#"});
    SkeletonAnimationComponent& figure = *Entity("#")->skeletonAnimationComponent;
    int completions = 0;
    const Subscription subscription = figure.onSpawnComplete.Add([&completions] { ++completions; });
    Tick(3);
    EXPECT_TRUE(figure.isSpawning);
    // Ends the spawning by hand while its animation still runs. The ticks below take it past its
    // own end, which must not be reported again: one completion, not two.
    figure.OnSpawnComplete();
    EXPECT_FALSE(figure.isSpawning);
    Tick(30);
    EXPECT_EQ(completions, 1);
}

// The rabbit's step takes as long in slow time as at normal speed. A slower animation would not be finished when the
// step ends.
TEST_F(AnimationTest, SlowTimeDoesNotSlowDownTheRabbitsAnimation) {
    for (const int ticks : {2, 1}) {
        Build({"R..."});
        Tick(LevelEnvironment::SpawnCompleteTick);
        game.Environment().SetSyncedDeltaTicks(ticks);
        ASSERT_TRUE(game.Move(Direction::East));
        Tick(3);
        const auto hop = EntityAnimationExtensions::CurrentTrackEntry(*Entity("R"), AnimationTrack::Primary);
        ASSERT_TRUE(hop);
        EXPECT_EQ(hop->Name(), "run");
        // Three ticks after the move the animation stands at 2 in both rounds. If slow time slowed
        // it down, the second round would show less.
        EXPECT_FLOAT_EQ(hop->Time(), 2) << ticks;
    }
}

} // namespace
} // namespace warren
