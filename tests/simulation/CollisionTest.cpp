#include "entities/collision/CollisionComponent.h"
#include "entities/collision/PushComponent.h"
#include "entities/destruction/DestroyComponent.h"
#include "entities/machines/PositionalMovementComponent.h"
#include "entities/machines/SwitchComponent.h"
#include "entities/movement/MovementComponent.h"
#include "simulation/LevelFixture.h"

namespace warren {

struct CollisionTest : LevelFixture {
    // The round has begun, and the rabbit is as mortal as after its first move.
    void BuildAndSpawn(const std::vector<std::string>& rows, const Legend& legend = {},
                       const std::function<void(LevelDefinition&)>& prepare = {}) {
        Build(rows, legend, prepare);
        Tick(LevelEnvironment::SpawnCompleteTick);
        Entity("R")->SetVulnerable(true);
    }

    // To and fro, from where the object starts.
    void Drive(std::string_view id, Coordinate way) { Object(id)->positionalMovement.emplace(way); }
};

TEST_F(CollisionTest, TheRabbitBouncesOffAWall) {
    BuildAndSpawn({"R#."});
    int reversals = 0;
    Entity("R")->collisionComponent->onWillBeReversedByEntity.AddForever([&](LevelEntity& wall) {
        EXPECT_EQ(&wall, Entity("#"));
        ++reversals;
    });
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    EXPECT_GE(reversals, 1);
}

TEST_F(CollisionTest, TheRabbitPushesACrateUntilSomethingHoldsIt) {
    BuildAndSpawn({"Rc.#"}, {{'c', "crate_wood"}});
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
    Tick(10);
    EXPECT_TRUE(Entity("R")->pushComponent->entitiesBeingPushed.empty());

    Move("E");
    Tick(10);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
}

TEST_F(CollisionTest, MovingWallsTurnBackAtWhatStandsInTheirWay) {
    BuildAndSpawn({"w..#.", "R...."}, {{'w', "wall_wood"}}, [this](LevelDefinition&) { Drive("w", {4, 0}); });
    float farthest = 0;
    bool cameBack = false;
    for (int i = 0; i < 400; ++i) {
        Tick();
        const float x = Entity("w")->WorldCenter().x;
        farthest = std::max(farthest, x);
        cameBack |= farthest > 2 && x < 1;
    }
    EXPECT_LT(farthest, 3.5f - 0.5f);
    EXPECT_TRUE(cameBack);
}

TEST_F(CollisionTest, APlateIsOnWhileSomethingHasLandedOnIt) {
    BuildAndSpawn({"Rcp."}, {{'c', "crate_wood"}, {'p', "plate_metal"}});
    const SwitchComponent& plate = *Entity("p")->switchComponent;
    EXPECT_FALSE(plate.isOn);
    Move("E");
    Tick(5);
    EXPECT_TRUE(plate.isOn);
    Move("E"); // the rabbit follows the crate onto it
    Tick(5);
    EXPECT_TRUE(plate.isOn);
    Move("W");
    Tick(5);
    EXPECT_FALSE(plate.isOn);
}

TEST_F(CollisionTest, ItemsArePickedUpAndGone) {
    BuildAndSpawn({"Rg."}, {{'g', "gem"}});
    Move("E");
    EXPECT_EQ(Entity("g"), nullptr);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
}

TEST_F(CollisionTest, ALeverSwitchesOnceAContact) {
    BuildAndSpawn({"Rl."}, {{'l', "lever_metal"}});
    Move("E");
    Tick(20);
    EXPECT_TRUE(Entity("l")->switchComponent->isOn);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    Move("E");
    Tick(20);
    EXPECT_FALSE(Entity("l")->switchComponent->isOn);
}

} // namespace warren
