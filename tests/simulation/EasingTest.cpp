/*
 * Checks how entities glide between cells and how a cooldown runs out. The easing tests queue
 * eases and stops on a wall and then tick the level, because a queued ease marks the wall as
 * moving at once but shifts it only in later ticks. The cooldown test counts completions through a
 * callback.
 */
#include "simulation/EasingSystem.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

using namespace EasingComponentExtensions;

struct EasingTest : LevelFixture {
    void SetUp() override {
        // Rows run from top to bottom, so the wall starts in cell (0, 0) with its centre at (0.5,
        // 0.5).
        Build({"R...", "#..."});
        Tick(LevelEnvironment::SpawnCompleteTick);
    }

    LevelEntity& Wall() { return *Entity("#"); }
};

TEST_F(EasingTest, TheDurationDependsOnTheDistance) {
    // The values fit 12 ticks a tile, held between 6 and 12, with ties rounded to the even number:
    // 0.625 gives 7.5 and so 8, while 0.875 gives 10.5 and so 10.
    const std::pair<float, int> cases[] = {{0, 6}, {0.5f, 6}, {0.6f, 7}, {0.625f, 8}, {0.875f, 10}, {1, 12}, {3, 12}};
    for (const auto& [distance, ticks] : cases)
        EXPECT_EQ(EaseDurationInTicks(Wall(), Wall().WorldCenter() + Vector2{distance, 0}), ticks) << distance;
}

TEST_F(EasingTest, AnEaseReachesItsEndAndReportsIt) {
    int completed = 0;
    ASSERT_TRUE(QueueEaseIntoCoordinate(Wall(), {2, 0}, 7, [&completed] { ++completed; }));
    EXPECT_TRUE(Wall().isMoving);
    EXPECT_TRUE(IsEasingIntoPosition(&Wall(), {2.5f, 0.5f}));
    EXPECT_EQ(Wall().MovingDirection(), Direction::East);

    Tick(); // the ease starts at the end of this tick
    // Each tick covers two synced ticks, so three of them reach 6 of the 7 and the fourth ends the
    // ease.
    Tick(3);
    EXPECT_EQ(completed, 0);
    Tick();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Wall().WorldCenter(), (Vector2{2.5f, 0.5f}));
    EXPECT_FALSE(Wall().isMoving);
    // The wall is already there, so no ease is queued.
    EXPECT_FALSE(QueueEaseIntoCoordinate(Wall(), {2, 0}));
}

TEST_F(EasingTest, TheLaterEaseWinsAndAStopWinsOverBoth) {
    EasingSystem& system = *game.Environment().easingSystem;
    QueueEaseIntoCoordinate(Wall(), {1, 0});
    QueueEaseIntoCoordinate(Wall(), {2, 0});
    EXPECT_EQ(Wall().easingComponent->EaseEndPosition(), (Vector2{2.5f, 0.5f}));
    EXPECT_EQ(Wall().easingComponent->FuturePosition(0), (Vector2{0.5f, 0.5f}));
    EXPECT_EQ(Wall().easingComponent->FuturePosition(12), (Vector2{2.5f, 0.5f}));

    // The stop is queued before any tick, so neither ease gets to move the wall.
    system.QueueStopEase(Wall());
    Tick(3);
    EXPECT_EQ(Wall().WorldCenter(), (Vector2{0.5f, 0.5f}));
    EXPECT_FALSE(Wall().isMoving);
}

TEST_F(EasingTest, AResetDropsQueuedEases) {
    QueueEaseIntoCoordinate(Wall(), {1, 0});
    // Queueing has already set isMoving, so the reset has to clear it too.
    game.Environment().easingSystem->ResetSystem();
    EXPECT_FALSE(Wall().isMoving);
}

struct CooldownTest : LevelFixture {};

TEST_F(CooldownTest, DependsOnTheSpeedAndEndsWithAMove) {
    Build({"R...g."}, {{'g', "goat"}}, [this](LevelDefinition&) { Object("g")->speed = 1; });
    Tick(LevelEnvironment::SpawnCompleteTick);
    LevelEntity& goat = *Entity("g");
    CooldownComponent& cooldown = *goat.cooldownComponent;
    int completed = 0;
    cooldown.onCooldownComplete.AddForever([&completed] { ++completed; });

    cooldown.Cooldown();
    Tick(17);
    EXPECT_TRUE(cooldown.IsCoolingDown());
    Tick();
    EXPECT_FALSE(cooldown.IsCoolingDown());
    EXPECT_EQ(completed, 1);

    cooldown.Cooldown();
    // A move cuts the cooldown short without a completion, so the count stays at 1.
    MovementComponentExtensions::QueueMoveByEntity(goat, Direction::East, &goat);
    Tick();
    EXPECT_FALSE(cooldown.IsCoolingDown());
    EXPECT_EQ(completed, 1);
}

} // namespace warren
