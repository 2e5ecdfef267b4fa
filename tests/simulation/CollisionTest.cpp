/*
 * Runs small levels, drawn as rows of characters, and checks what happens when things touch: who
 * is stopped, pushed, crushed or turned back, and which sounds and particles result. A test builds
 * the level, lets ticks pass, sends moves to the rabbit, and then reads cells, centres or
 * components. `Object` gives access to the definition of a thing before the level starts, and
 * `Entity` to the running thing, so movements, directions and start states are set inside the
 * `prepare` callback. The last row has y = 0, and the centre of a cell lies half a unit beyond its
 * coordinate.
 */
#include "simulation/LevelFixture.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

struct CollisionTest : LevelFixture {
    // Starts the level. The rabbit can be hurt, as after its first move.
    void BuildAndSpawn(const std::vector<std::string>& rows, const Legend& legend = {},
                       const std::function<void(LevelDefinition&)>& prepare = {}) {
        // `prepare` has to change the definition before the ticks below run, because the entities
        // in the level are made from it.
        Build(rows, legend, prepare);
        Tick(LevelEnvironment::SpawnCompleteTick);
        Entity("R")->SetVulnerable(true);
    }

    // Makes the object move back and forth between its start and the cell that is `way` further.
    void Drive(std::string_view id, Coordinate way) { Object(id)->positionalMovement.emplace(way); }

    // The id of a ground tile contains its cell, for example "ground[0, 1]". The tile must exist,
    // because the result of the lookup is dereferenced.
    void RemoveGround(LevelDefinition& level, Coordinate cell) { level.Remove(*Object("ground" + cell.Description())); }

    // How far the entity gets, and where it is at the end.
    struct Trip {
        float farthest = 0;
        float end = 0;
    };
    // `farthest` starts at 0, so the result is meaningful for movements on the positive side of x.
    // The entity must stay in the level during all these ticks, because it is looked up again
    // after each one without a null check.
    Trip WatchX(std::string_view id, int ticks) {
        Trip trip;
        while (ticks-- > 0) {
            Tick();
            trip.end = Entity(id)->WorldCenter().x;
            trip.farthest = std::max(trip.farthest, trip.end);
        }
        return trip;
    }
};

TEST_F(CollisionTest, WedgedObjectsDoNotRepeatTheirCollisionSound) {
    struct Case {
        const char* row;
        std::string_view sound;
        int expected;
    };
    // The first two rows differ in the gap behind the moving ground. With "R.m." it is wedged
    // between its neighbours and may be heard once in 200 ticks, but with "R.m ." it has one tile
    // of room and is heard twice.
    constexpr Case Cases[] = {
        {"R.m.", "collision_ground", 1}, {"R.m .", "collision_ground", 2}, {"R.mm.", "collision_ground", 2},
        {"R.tst", "tree_rustle", 1},     {"R.hsh", "shield_hit", 1},       {"#sRs#", "rabbit_bump", 1},
    };
    const Legend legend = {{'m', "ground"}, {'s', "saw_wood"}, {'t', "tree"}, {'h', "wall_shield"}};
    for (const auto& [row, sound, expected] : Cases) {
        Build({row}, legend, [](LevelDefinition& level) {
            for (const auto& [object, container] : level.TileObjects(false)) {
                // Further objects with the same character have ids such as "mA", so comparing the
                // first character catches them all. The other ground tiles have ids that start
                // with "ground" and stay where they are.
                if (object->id.front() == 'm' || object->id.front() == 's')
                    object->positionalMovement.emplace(Coordinate(2, 0));
            }
        });
        int heard = 0;
        // The subscription is declared after `heard`, so it is destroyed before the counter that
        // its callback refers to.
        const Subscription cues = game.Environment().onCue.Add([&heard, name = sound](const Cue& cue) {
            heard += cue.kind == Cue::Kind::Sound && cue.name == name ? 1 : 0;
        });
        Tick(200);
        EXPECT_EQ(heard, expected) << row;
    }
}

TEST_F(CollisionTest, TheRabbitBouncesOffAWall) {
    BuildAndSpawn({"R#."});
    int reversals = 0;
    Entity("R")->collisionComponent->onWillBeReversedByEntity.AddForever([&](LevelEntity& wall) {
        EXPECT_EQ(&wall, Entity("#"));
        ++reversals;
    });
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    // One bump may raise the event more than once, so the test asks for a minimum.
    EXPECT_GE(reversals, 1);
}

TEST_F(CollisionTest, TheRabbitPushesACrateUntilAnObstacleStopsIt) {
    BuildAndSpawn({"Rc.#"}, {{'c', "crate_wood"}});
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
    // Pushing must have ended by now. An entity left in the list would still count as being pushed
    // while the rabbit rests.
    Tick(10);
    EXPECT_TRUE(Entity("R")->pushComponent->entitiesBeingPushed.empty());

    // The crate is now in cell 2 with the wall in cell 3, so neither the crate nor the rabbit
    // behind it can advance.
    Move("E");
    Tick(10);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
}

// Tries all ticks in which the rabbit can push the crate, with different movements of the wall behind it.
TEST_F(CollisionTest, ACrateThrowsItsPusherBackByOneTileAtMost) {
    struct Case {
        const char* row;
        int way;
    };
    for (const auto& [row, way] : {Case{"..Rc.w.", -1}, Case{"..Rcw..", 2}, Case{"..Rc..w", -2}}) {
        for (int speed = 1; speed <= 3; ++speed) {
            // A faster wall needs fewer ticks for the same way, so the range shrinks with the
            // speed: 192 start ticks at speed 1, 96 at speed 2 and 64 at speed 3.
            for (int tick = 16; tick < 16 + 192 / speed; ++tick) {
                // The level is built anew for each start tick, so that no attempt is influenced by
                // the one before.
                Build({row}, {{'c', "crate_wood"}, {'w', "wall_wood"}}, [&](LevelDefinition&) {
                    Object("w")->positionalMovement = PositionalMovement(Coordinate(way, 0));
                    Object("w")->positionalMovement->speed = speed;
                });
                Tick(tick);
                // The second move comes 2 ticks after the first, while the push may still be going
                // on. The 20 ticks after it let everything come to rest.
                for (const int rest : {2, 20}) {
                    game.Move(Direction::East);
                    Tick(rest);
                }
                // The rabbit starts in cell 2 of all three rows. If it got to cell 3 and was
                // thrown back by one tile, it is in cell 2 again, so a smaller x means that it was
                // thrown too far. The assertion ends the test at the first failure.
                ASSERT_GE(CellOf("R").x, 2) << row << " at speed " << speed << " in tick " << tick;
            }
        }
    }
}

TEST_F(CollisionTest, TheRabbitDoesNotPushEnemies) {
    BuildAndSpawn({"Rg."}, {{'g', "goat"}});
    Move("E");
    Tick(5);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    EXPECT_EQ(CellOf("g"), Coordinate(1, 0));
}

TEST_F(CollisionTest, MovingWallsTurnBackAtObstacles) {
    BuildAndSpawn({"w..#.", "R...."}, {{'w', "wall_wood"}}, [this](LevelDefinition&) { Drive("w", {4, 0}); });
    const Trip trip = WatchX("w", 200);
    // The obstacle begins at x = 3, so a wall one tile wide touches it when its centre is at 2.5.
    // The limits allow a small overlap before the wall turns, but not half a tile. An end below 2
    // shows that it really went back.
    EXPECT_GT(trip.farthest, 2.5f);
    EXPECT_LT(trip.farthest, 3);
    EXPECT_LT(trip.end, 2);
}

TEST_F(CollisionTest, GroundTurnsBackWhenItsPassengerIsBlocked) {
    BuildAndSpawn({"c..#.", "R...."}, {{'c', "crate_stone"}}, [this](LevelDefinition& level) {
        // The ground needs a free way, so the other tiles of its row are removed. The tile in cell
        // 0 stays and carries the crate.
        for (int x = 1; x < 5; ++x)
            RemoveGround(level, {x, 1});
        Drive("ground[0, 1]", {4, 0});
    });
    const Trip trip = WatchX("ground[0, 1]", 200);
    EXPECT_GT(trip.farthest, 2.5f);
    EXPECT_LT(trip.farthest, 3);
    EXPECT_LT(trip.end, 2);
    // The crate must have ridden along in both directions without slipping, so the centres have to
    // be exactly equal.
    EXPECT_EQ(Entity("c")->WorldCenter(), Entity("ground[0, 1]")->WorldCenter());
}

TEST_F(CollisionTest, GroundTurnsBackWhenTheSawOnItIsBlocked) {
    BuildAndSpawn({"r...#", "R...."}, {{'r', "saw_rotating_wood"}}, [this](LevelDefinition& level) {
        for (int x = 1; x < 5; ++x)
            RemoveGround(level, {x, 1});
        Object("r")->SetStartDirection(Direction::East);
        // The saw starts switched off, so that the movement comes from the ground below it.
        Object("r")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
        Drive("ground[0, 1]", {4, 0});
    });
    const Trip trip = WatchX("ground[0, 1]", 200);
    EXPECT_GT(trip.farthest, 2);
    // The wall begins at x = 4, so a passenger of one tile would be stopped near 3.5. The ground
    // has to turn before 3, because the saw, which faces east, meets the wall earlier.
    EXPECT_LT(trip.farthest, 3);
    EXPECT_LT(trip.end, 2);
}

TEST_F(CollisionTest, RiversCarryFloatingObjectsToTheirLastTile) {
    BuildAndSpawn({"Rcrrr#"}, {{'c', "crate_wood"}, {'r', "river"}}, [this](LevelDefinition& level) {
        for (const char* id : {"r", "rA", "rB"}) {
            Object(id)->SetStartDirection(Direction::East);
            Object(id)->speed = 3;
            // A river takes the place of the ground in its cell.
            RemoveGround(level, Object(id)->startCoordinate);
        }
    });
    Move("E");
    // The rabbit has pushed the crate from cell 1 onto the first river in cell 2. The rivers carry
    // it on to cell 4, whose centre is at 4.5, and the wall in cell 5 ends the way. The second
    // wait shows that it stays there.
    Tick(60);
    EXPECT_EQ(Entity("c")->WorldCenter(), (Vector2{4.5f, 0.5f}));
    Tick(60);
    EXPECT_EQ(Entity("c")->WorldCenter(), (Vector2{4.5f, 0.5f}));
}

// Switches on a piston next to the given tiles.
struct PistonCollisionTest : CollisionTest {
    // The piston stands in cell (0, 1) and faces east, so the first character of `tiles` is the
    // cell that the paddle enters. It starts switched off, which makes the toggle below extend it.
    void PushAt(const std::string& tiles) {
        BuildAndSpawn({"p" + tiles, "R..."}, {{'p', "piston"}, {'c', "crate_wood"}}, [this](LevelDefinition&) {
            Object("p")->SetStartDirection(Direction::East);
            Object("p")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
        });
        Entity("p")->toggleComponent->ToggleByEntity(nullptr);
        Tick(20);
    }
    // The paddle is an entity of its own. Its centre is at 0.5 while it is drawn in, and at 1.5
    // when it covers the next tile.
    float PaddleX() { return Entity("p-paddle")->WorldCenter().x; }
};

TEST_F(PistonCollisionTest, PushesMovableObjects) {
    PushAt("c..");
    EXPECT_EQ(CellOf("c"), Coordinate(2, 1));
    EXPECT_EQ(PaddleX(), 1.5f);
}

TEST_F(PistonCollisionTest, CrushesObjectsAgainstWalls) {
    PushAt("c#.");
    EXPECT_EQ(Entity("c"), nullptr);
    EXPECT_EQ(PaddleX(), 1.5f);
}

TEST_F(PistonCollisionTest, RetractsAtObstaclesThatItCannotCrush) {
    PushAt("#..");
    EXPECT_EQ(PaddleX(), 0.5f);
}

TEST_F(PistonCollisionTest, ShowsAtMostOneSparkWhenItRetractsIntoAShield) {
    // Unlike in `PushAt`, the piston isn't set to start in the off state, so the toggle draws the
    // paddle in.
    BuildAndSpawn({"p...", "R..."}, {{'p', "piston wall_shield"}},
                  [this](LevelDefinition&) { Object("p")->SetStartDirection(Direction::East); });
    int sparks = 0;
    const Subscription cues = game.Environment().onCue.Add(
        [&sparks](const Cue& cue) { sparks += cue.name == "HolyCollisionParticles" ? 1 : 0; });
    Entity("p")->toggleComponent->ToggleByEntity(nullptr);
    Tick(20);
    EXPECT_EQ(PaddleX(), 0.5f);
    EXPECT_LE(sparks, 1);
}

TEST_F(CollisionTest, RisingSpikesHitEntitiesThatStandOnThem) {
    BuildAndSpawn({"R^."}, {{'^', "spikes_metal"}}, [this](LevelDefinition&) {
        Object("^")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    });
    Move("E");
    Tick(20);
    // Standing on lowered spikes must do no harm. Without this check, the end of the test could
    // not tell which state of the spikes killed the rabbit.
    ASSERT_FALSE(Entity("R")->destroyComponent->isDestroyed);
    Entity("^")->toggleComponent->ToggleByEntity(nullptr);
    // A destroyed entity may stay in the level for some ticks, so the loop waits until it is gone,
    // but for no more than 40 ticks.
    for (int i = 0; i < 40 && Entity("R"); ++i)
        Tick();
    EXPECT_EQ(Entity("R"), nullptr);
}

TEST_F(CollisionTest, AShieldKeepsSawsOut) {
    BuildAndSpawn({"s..w..", "R....."}, {{'s', "saw_metal"}, {'w', "wall_shield"}},
                  [this](LevelDefinition&) { Drive("s", {5, 0}); });
    const Trip trip = WatchX("s", 220);
    EXPECT_LT(trip.farthest, 3);
    EXPECT_LT(trip.end, 2);
}

TEST_F(CollisionTest, APlateIsOnWhileAnEntityStandsOnIt) {
    BuildAndSpawn({"Rcp."}, {{'c', "crate_wood"}, {'p', "plate_metal"}});
    const SwitchComponent& plate = *Entity("p")->switchComponent;
    EXPECT_FALSE(plate.isOn);
    Move("E");
    Tick(5);
    EXPECT_TRUE(plate.isOn);
    // The crate moves on to cell 3 while the rabbit enters cell 2, so the plate changes its load
    // without being released for good.
    Move("E"); // the rabbit follows the crate onto the plate
    Tick(5);
    EXPECT_TRUE(plate.isOn);
    Move("W");
    Tick(5);
    EXPECT_FALSE(plate.isOn);
}

TEST_F(CollisionTest, EntitiesOnTheSameTileSeparate) {
    BuildAndSpawn({"#Rs."}, {{'s', "skeleton"}});
    // Both are put into cell 1 and face the same way, so neither their positions nor their
    // directions tell them apart at first.
    for (const char* id : {"R", "s"}) {
        Entity(id)->movementComponent->direction = Direction::East;
        Entity(id)->Reposition({1, 0});
    }
    Tick(60);
    EXPECT_NE(CellOf("s"), CellOf("R"));
}

TEST_F(CollisionTest, PickedUpItemsLeaveTheLevel) {
    BuildAndSpawn({"Rg."}, {{'g', "gem"}});
    Move("E");
    EXPECT_EQ(Entity("g"), nullptr);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
}

TEST_F(CollisionTest, ALeverSwitchesOncePerContact) {
    BuildAndSpawn({"Rl."}, {{'l', "lever_metal"}});
    Move("E");
    Tick(20);
    EXPECT_TRUE(Entity("l")->switchComponent->isOn);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    // The rabbit was thrown back to cell 0, so this is a new contact, and it flips the lever back.
    // If a contact counted in more than one tick, the state after each move would depend on how
    // long it lasted.
    Move("E");
    Tick(20);
    EXPECT_FALSE(Entity("l")->switchComponent->isOn);
}

TEST_F(CollisionTest, BumpingIntoAnObstacleShowsParticles) {
    for (const std::string obstacle : {"wall_wood", "wall_stone", "wall_metal", "wall_ice", "crate_wood", "crate_tnt",
                                       "boulder", "tree", "lock_wood", "engine", "turret_metal_ice", "lever_wood",
                                       "bomb", "building_church", "portal_wall_community"}) {
        // The wall behind the obstacle keeps things that can be pushed, such as crates, in place.
        // Both moves therefore end in a bump.
        Build({"Ro#"}, {{'o', obstacle}});
        int bumps = 0;
        const Subscription cues =
            game.Environment().onCue.Add([&bumps](const Cue& cue) { bumps += cue.name == "BumpParticles" ? 1 : 0; });
        Move("EE");
        EXPECT_EQ(bumps, 2) << obstacle;
    }
}

} // namespace warren
