/*
 * Runs levels with levers, plates, pistons, engines, moving grounds and walls, bombs, turrets and
 * saws, and checks their timing and how they act on each other. Links, directions and movements
 * are written into the level definition while Build prepares it, and the components of the
 * entities take over from there. Most tests first tick past the spawn phase, so that the machines
 * are running before anything is measured. Many then record a state, cause an event and compare,
 * which keeps them independent of the state a machine starts in. Timings come in two units: one
 * game tick is normally two time-scaled ticks.
 */
#include "simulation/LevelFixture.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/BombTriggerComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

namespace {

// Adds helpers that wire machines together and fetch their components. Toggle and Piston
// dereference what they find, so the entity must exist and have that component.
struct MachinesTest : LevelFixture {
    // For use while Build prepares the level, since Object reads the definition that Build has
    // just drawn.
    void Link(LevelDefinition& level, const std::string& from, std::vector<std::string> to) {
        level.SetLinkedObjectIds(Object(from), std::move(to));
    }

    // Joins grounds into one group that moves together along `way`. `ids` must not be empty,
    // because its first element is read. The fixed seed gives the same result on each run.
    void GroupGrounds(LevelDefinition& level, const std::vector<std::string>& ids, Coordinate way) {
        Random random(1);
        level.LinkGroundIds(ids, ids[0], PositionalMovement(way), random);
    }

    // The 10 extra ticks leave some room after the spawn phase for machines to start.
    void TickUntilSpawned() { Tick(LevelEnvironment::SpawnCompleteTick + 10); }
    ToggleComponent& Toggle(std::string_view id) { return *Entity(id)->toggleComponent; }
    PistonComponent& Piston(std::string_view id) { return *Entity(id)->pistonComponent; }
};

TEST_F(MachinesTest, LeverTogglesALinkedPiston) {
    Build({"RlP.", "...."}, {{'l', "lever_metal"}, {'P', "piston"}}, [this](LevelDefinition& level) {
        Link(level, "l", {"P"});
        Object("P")->SetStartDirection(Direction::East);
        // The piston starts retracted, so that switching it on is what extends it.
        Object("P")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    });
    TickUntilSpawned();
    // An unlinked piston that starts in this state extends within 60 ticks, as
    // PistonPushesAndIsStoppedByWalls shows. Staying retracted for 200 ticks is therefore due to
    // the link.
    Tick(200);
    EXPECT_TRUE(Piston("P").IsRetracted()) << "a linked piston must wait for its switch";

    // The lever blocks the way, so the rabbit bumps into it and stays where it is. The next move
    // east bumps into it again and switches it back.
    Move("E");
    Tick(20);
    EXPECT_TRUE(Entity("l")->switchComponent->isOn);
    EXPECT_TRUE(Piston("P").IsExtended());
    EXPECT_EQ(CellOf("P-paddle"), Coordinate(3, 1));

    Move("E");
    Tick(20);
    EXPECT_TRUE(Piston("P").IsRetracted());
    // The paddle is an entity of its own, and shares the cell of the piston while it is retracted.
    EXPECT_EQ(CellOf("P-paddle"), CellOf("P"));
}

TEST_F(MachinesTest, TwoTogglesInOneTickCancelOut) {
    Build({"R.w", "abc"}, {{'w', "wall_metal"}, {'a', "plate_metal"}, {'b', "plate_metal"}, {'c', "plate_metal"}});
    TickUntilSpawned();
    LevelEntity* toggler = nullptr;
    int toggleCount = 0;
    const Subscription toggles = Toggle("w").onToggleChanged.Add([&](bool, LevelEntity* by) {
        toggler = by;
        ++toggleCount;
    });
    const auto request = [this](const char* by) {
        game.Environment().toggleSystem->QueueToggle(*Entity("w"), *Entity(by));
    };

    // Requests are collected and settled by a later tick. An even number leaves the wall as it
    // was, and listeners hear nothing.
    request("a");
    request("b");
    Tick(2);
    EXPECT_EQ(toggleCount, 0);

    // Of three requests one toggle remains, and it is credited to `c`, which was queued first.
    request("c");
    request("a");
    request("b");
    Tick(2);
    EXPECT_EQ(toggleCount, 1);
    EXPECT_EQ(toggler, Entity("c"));
}

TEST_F(MachinesTest, APlateSwitchesOffWhenItOrTheCrateOnItExplodes) {
    for (const char* plate : {"plate_metal", "plate_wood"}) {
        SCOPED_TRACE(plate);
        // The explosion hits the plate `a` before the crate `c`, because entities are hit in the order of their ids.
        Build({"Rcab", "s..."}, {{'c', "crate_wood"}, {'a', plate}, {'b', "bomb"}, {'s', "wall_shield"}},
              [this](LevelDefinition& level) { Link(level, "a", {"s"}); });
        TickUntilSpawned();
        const bool before = Toggle("s").isOn;
        // Pushes the crate from (1, 1) onto the plate at (2, 1), right beside the bomb.
        Move("E");
        Tick(5);
        // Makes sure that the crate has pressed the plate. Otherwise the final comparison would
        // also hold if nothing had ever been switched.
        ASSERT_NE(Toggle("s").isOn, before);
        Entity("b")->destroyComponent->DestroyByEntity(*Entity("b"));
        Tick(5);
        // The crate must be gone for both kinds of plate, so nothing is left that could hold the
        // switch down.
        ASSERT_FALSE(Entity("c"));
        EXPECT_EQ(Toggle("s").isOn, before);
    }
}

TEST_F(MachinesTest, TheSpeedOfAnEngineDecidesItsInterval) {
    struct Case {
        int speed;
        int interval;
    };
    // Valid speeds shorten the interval by 16 ticks per step, from 80 to 64 to 48. Speeds outside
    // 1 to 3, here 0 and 9, behave like speed 2.
    for (const auto [speed, interval] : {Case{1, 80}, {2, 64}, {3, 48}, {0, 64}, {9, 64}}) {
        SCOPED_TRACE(speed);
        Build({"R.w"}, {{'w', "wall_metal"}});
        const auto object = std::make_shared<TileObject>("engine", "e");
        object->startCoordinate = {1, 0};
        object->speed = speed;
        LevelEntity* engine = game.Environment().AddLevelEntity(object);
        ASSERT_TRUE(engine);
        // The engine is added after the level is built, so it is linked through its component and
        // not through the definition.
        engine->linkableComponent->LinkEntity(*Entity("w"));

        std::vector<int> ticksOfToggles;
        const Subscription toggles = Toggle("w").onToggleChanged.Add(
            [&](bool, LevelEntity*) { ticksOfToggles.push_back(game.Environment().gameplayTick); });
        // Four intervals leave room for three toggles even if the first comes late. The time of
        // the first toggle is not checked, just the gaps between toggles.
        Tick(4 * interval);
        ASSERT_GE(ticksOfToggles.size(), 3u);
        EXPECT_EQ(ticksOfToggles[1] - ticksOfToggles[0], interval);
        EXPECT_EQ(ticksOfToggles[2] - ticksOfToggles[1], interval);
    }
}

TEST_F(MachinesTest, PistonPushesAndIsStoppedByWalls) {
    Build({"R....", "Pc...", "Q#..."}, {{'P', "piston"}, {'Q', "piston"}, {'c', "crate_wood"}},
          [this](LevelDefinition&) {
              for (const char* id : {"P", "Q"}) {
                  Object(id)->SetStartDirection(Direction::East);
                  Object(id)->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
              }
          });
    TickUntilSpawned();
    // Q never extends, so this flag is what tells a blocked piston that keeps pushing from one
    // that is idle.
    bool hasTried = false;
    for (int i = 0; i < 60; ++i) {
        Tick();
        hasTried |= Piston("Q").IsPushing();
        ASSERT_FALSE(Piston("Q").IsExtended());
    }
    EXPECT_TRUE(hasTried);
    EXPECT_TRUE(Piston("P").IsExtended());
    // P has pushed the crate one tile, from (1, 1) to (2, 1).
    EXPECT_EQ(CellOf("c"), Coordinate(2, 1));
}

TEST_F(MachinesTest, PaddleMovesWithItsPiston) {
    // The legend puts two objects on one tile: the ground gets the id `g` and the piston on it
    // gets `g2`.
    Build({"R...", "    ", "g   "}, {{'g', "ground piston"}}, [this](LevelDefinition&) {
        Object("g")->positionalMovement.emplace(Coordinate(3, 0));
        Object("g2")->SetStartDirection(Direction::East);
    });
    TickUntilSpawned();
    for (int i = 0; i < 30; ++i) {
        Tick();
        // Checked after each tick, so a paddle that trails its piston by a single tick fails here.
        ASSERT_NEAR(Entity("g2-paddle")->WorldCenter().x - Entity("g2")->WorldCenter().x, 1, 0.001f);
    }
    // The center starts at 0.5. Without this check, a ground that never moves would pass the test.
    EXPECT_GT(Entity("g2")->WorldCenter().x, 1);
}

TEST_F(MachinesTest, PistonStopsWorkingWithoutItsPaddle) {
    Build({"R..", "P.."}, {{'P', "piston"}},
          [this](LevelDefinition&) { Object("P")->SetStartDirection(Direction::East); });
    TickUntilSpawned();
    LevelEntity* paddle = Entity("P-paddle");
    ASSERT_TRUE(paddle);
    // Destroys the paddle alone. The piston itself stays in the level.
    paddle->destroyComponent->DestroyByEntity(*Entity("P"));
    Tick(10);
    EXPECT_FALSE(Entity("P-paddle"));

    // Read after the paddle is gone. The piston is not linked, so it would otherwise go on working
    // by itself during the 200 ticks.
    const bool wasOn = Toggle("P").isOn;
    for (int i = 0; i < 200; ++i) {
        Tick();
        ASSERT_EQ(Toggle("P").isOn, wasOn);
    }
    EXPECT_EQ(Entity("P")->MovingDirection(), Direction::None);
}

TEST_F(MachinesTest, SwitchingABrokenMachinePlaysASound) {
    Build({"Rl.", "P.."}, {{'l', "lever_metal"}, {'P', "piston"}}, [this](LevelDefinition& built) {
        Object("P")->SetStartDirection(Direction::East);
        Link(built, "l", {"P"});
    });
    TickUntilSpawned();
    int timesHeard = 0;
    const Subscription cues =
        game.Environment().onCue.Add([&](const Cue& cue) { timesHeard += cue.name == "machine_spent"; });
    // The piston still works here, so switching it must not play the sound.
    Move("E");
    Tick(30);
    EXPECT_EQ(timesHeard, 0);
    Entity("P-paddle")->destroyComponent->DestroyByEntity(*Entity("P"));
    Tick(10);
    // The lever is spent once the machine it is linked to is broken. Using it again then plays the
    // sound.
    EXPECT_TRUE(Entity("l")->switchComponent->IsSpent());
    Move("E");
    EXPECT_EQ(timesHeard, 1);
}

TEST_F(MachinesTest, MovingWallFollowsItsPredictedPath) {
    Build({"R....", "w...."}, {{'w', "wall_wood"}}, [this](LevelDefinition&) {
        Object("w")->positionalMovement.emplace(Coordinate(2, 0));
        Object("w")->positionalMovement->speed = 3;
    });
    TickUntilSpawned();
    const PositionalMovementComponent& movement = *Entity("w")->positionalMovementComponent;
    ASSERT_TRUE(movement.IsActive());

    // Both values start outside the path of the wall, which runs from 0.5 to 2.5, so the first
    // sample replaces them.
    float leastX = 9;
    float greatestX = 0;
    for (int i = 0; i < 200; ++i) {
        // The forecast takes time-scaled ticks: 16 of them are the 8 game ticks that follow.
        const Vector2 foretold = movement.ActivePositionInTicksFromNow(16).position;
        Tick(8);
        const Vector2 center = Entity("w")->WorldCenter();
        ASSERT_NEAR(center.x, foretold.x, 0.001f) << i;
        ASSERT_EQ(center.y, 0.5f);
        leastX = std::min(leastX, center.x);
        greatestX = std::max(greatestX, center.x);
    }
    // The position is sampled once per 8 ticks and can miss the turning points, hence the wide
    // tolerance.
    EXPECT_NEAR(leastX, 0.5f, 0.3f);
    EXPECT_NEAR(greatestX, 2.5f, 0.3f);
}

TEST_F(MachinesTest, ReversesAtMostOncePerTick) {
    Build({"R....", "w...."}, {{'w', "wall_wood"}},
          [this](LevelDefinition&) { Object("w")->positionalMovement.emplace(Coordinate(3, 0)); });
    TickUntilSpawned();
    Tick(30);
    PositionalMovementComponent& movement = *Entity("w")->positionalMovementComponent;
    ASSERT_EQ(movement.CurrentDirection(), Direction::East);
    // The argument is the direction to take. Asking for the current one changes nothing, and does
    // not use up the one reversal of this tick.
    movement.Reverse(Direction::East);
    EXPECT_EQ(movement.CurrentDirection(), Direction::East);
    movement.Reverse(Direction::West);
    // Comes in the same tick as the reversal to the west, so it is ignored.
    movement.Reverse(Direction::East);
    EXPECT_EQ(movement.CurrentDirection(), Direction::West);
}

TEST_F(MachinesTest, GroundGroupKeepsItsShapeWhenItStops) {
    Build({"R......", "       ", "ab     "}, {{'a', "ground"}, {'b', "ground"}},
          [this](LevelDefinition& level) { GroupGrounds(level, {"a", "b"}, Coordinate(4, 0)); });
    TickUntilSpawned();
    Tick(50);
    LevelEntity* a = Entity("a");
    LevelEntity* b = Entity("b");
    // The center of `a` started at 0.5, so this shows that the group is under way before it is
    // stopped.
    EXPECT_GT(a->WorldCenter().x, 0.6f);
    EXPECT_NEAR(b->WorldCenter().x - a->WorldCenter().x, 1, 0.001f);

    // Pausing one member stops the whole group. Each ground comes to rest on a cell, and `b` must
    // still be one cell east of `a`.
    b->positionalMovementComponent->Pause();
    Tick(20);
    EXPECT_FALSE(a->positionalMovementComponent->IsActive());
    EXPECT_EQ(a->WorldCenter(), LevelEnvironment::CenterForCoordinate(CellOf("a")));
    EXPECT_EQ(CellOf("b") - CellOf("a"), Coordinate(1, 0));
}

TEST_F(MachinesTest, DestroyedGroundPassesItsSwitchToItsGroup) {
    Build({"Rl...", "     ", "ab   "}, {{'l', "lever_metal"}, {'a', "ground"}, {'b', "ground"}},
          [this](LevelDefinition& level) {
              GroupGrounds(level, {"a", "b"}, Coordinate(3, 0));
              // The lever is linked to `a` alone. What it does to `b` later is due to the group.
              Link(level, "l", {"a"});
          });
    TickUntilSpawned();
    LevelEntity* lever = Entity("l");
    // The switch is handed on when `a` is unlinked, so this comes before the removal.
    Toggle("a").UnlinkFromSwitches();
    game.Environment().RemoveEntity(*Entity("a"));

    const bool wasActive = Entity("b")->positionalMovementComponent->IsActive();
    // The lever needs no entity to operate it, so the test can pass null.
    lever->switchComponent->SwitchByEntity(nullptr);
    Tick(2);
    EXPECT_NE(Entity("b")->positionalMovementComponent->IsActive(), wasActive);
}

TEST_F(MachinesTest, DestroyedGroundDoesNotTakeOverASwitch) {
    Build({"Rl...", "     ", "abc  "},
          {{'l', "lever_metal"}, {'a', "ground_breakable"}, {'b', "ground_breakable"}, {'c', "ground_breakable"}},
          [this](LevelDefinition& level) {
              GroupGrounds(level, {"a", "b", "c"}, Coordinate(2, 0));
              Link(level, "l", {"a"});
          });
    TickUntilSpawned();
    // `b` goes first, so that it is already being destroyed when `a` hands on its switch. The
    // switch must skip `b` and end up with `c`.
    for (const char* id : {"b", "a"})
        Entity(id)->destroyComponent->DestroyByEntity(*Entity(id));
    // Broken grounds take a while to disappear, and both must be gone before the lever is tried.
    Tick(60);
    ASSERT_FALSE(Entity("a") || Entity("b"));

    const bool wasActive = Entity("c")->positionalMovementComponent->IsActive();
    Entity("l")->switchComponent->SwitchByEntity(nullptr);
    Tick(2);
    EXPECT_NE(Entity("c")->positionalMovementComponent->IsActive(), wasActive);
}

TEST_F(MachinesTest, GroundBreaksUnderTheRabbitUnlessItMovesOn) {
    Build({"Rb..."}, {{'b', "ground_breakable"}});
    TickUntilSpawned();
    // The rabbit walks over the breakable tile and waits on the next one, so it is not on the tile
    // when that breaks.
    Move("EE");
    Tick(60);
    EXPECT_FALSE(Entity("b"));
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));

    Build({"Rb..."}, {{'b', "ground_breakable"}});
    TickUntilSpawned();
    // This time the rabbit stops on the tile and is lost with it.
    Move("E");
    Tick(60);
    EXPECT_FALSE(Entity("R"));
}

TEST_F(MachinesTest, FreezingPausesTheFuseOfABomb) {
    // Zero frozen ticks give the plain length of the fuse. With 30, the same count of unfrozen
    // ticks must still apply.
    for (const int frozenTicks : {0, 30}) {
        SCOPED_TRACE(frozenTicks);
        Build({"Rb..."}, {{'b', "bomb"}});
        TickUntilSpawned();
        Move("E");
        LevelEntity* bomb = Entity("b");
        ASSERT_TRUE(bomb->triggerComponent->isTriggered);
        // The fuse has been burning since the rabbit touched the bomb. Halving turns time-scaled
        // ticks into game ticks.
        const int ticksLit = bomb->triggerComponent->timeScaledTicksSinceTrigger / 2;

        if (frozenTicks > 0) {
            bomb->freezableComponent->AffectByEntity(*bomb);
            Tick(frozenTicks);
            bomb->freezableComponent->Unaffect(*bomb, false);
        }
        const int fuse = bomb->GetComponent<BombTriggerComponent>()->countdownAnimationDurationInTicks;
        // Stops one tick before the end. With a fuse of 100 ticks of which 4 have passed, this
        // waits 95; the bomb is still there, and is gone one tick later.
        Tick(fuse - ticksLit - 1);
        ASSERT_TRUE(Entity("b"));
        EXPECT_EQ(EntityAnimationExtensions::CurrentAnimationName(*bomb, AnimationTrack::Primary), "countdown");
        Tick();
        EXPECT_FALSE(Entity("b"));
    }
}

TEST_F(MachinesTest, TurretTurns90DegreesBetweenShots) {
    for (const bool isClockwise : {true, false}) {
        SCOPED_TRACE(isClockwise);
        Build({"R....", "     ", "  t  "}, {{'t', "turret_metal_arrow"}}, [&](LevelDefinition&) {
            Object("t")->rotationalMovement.emplace();
            Object("t")->rotationalMovement->speed = 2;
            Object("t")->rotationalMovement->isClockwise = isClockwise;
        });
        const LevelEntity& turret = *Entity("t");
        std::vector<float> shots;
        bool wasAttacking = false;
        for (int i = 0; i < 150; ++i) {
            Tick();
            // Takes the rotation at the moment an attack begins, so an attack that lasts several
            // ticks is recorded once.
            if (turret.attackComponent->isAttacking && !wasAttacking)
                shots.push_back(turret.rotationalMovementComponent->Rotation());
            wasAttacking = turret.attackComponent->isAttacking;
        }
        ASSERT_GE(shots.size(), 5u);
        for (size_t i = 1; i < shots.size(); ++i) {
            const float turn = RotationalMovementComponent::NormalizedRotation(shots[i] - shots[i - 1]);
            // Clockwise turns are positive. A counterclockwise turn of -90 degrees is normalized
            // to 270.
            EXPECT_EQ(turn, isClockwise ? 90 : 270);
        }
    }
}

// Levels are untrusted, so their speeds may be invalid.
TEST_F(MachinesTest, InvalidSpeedsAreIgnored) {
    Build({"R....", "w...s", "....."}, {{'w', "wall_wood"}, {'s', "saw_rotating_wood"}}, [this](LevelDefinition&) {
        Object("w")->positionalMovement.emplace(Coordinate(2, 0));
        // A wall with this speed does not move at all, while the saw below ignores its invalid
        // speed and keeps rotating.
        Object("w")->positionalMovement->speed = 4;
        Object("s")->rotationalMovement.emplace();
        Object("s")->rotationalMovement->speed = 5;
    });
    TickUntilSpawned();
    Tick(50);
    EXPECT_EQ(CellOf("w"), Coordinate(0, 1));
    EXPECT_FALSE(Entity("w")->positionalMovementComponent->IsActive());
    EXPECT_TRUE(Entity("s")->rotationalMovementComponent->IsRotating()) << "the saw must keep its default speed";
}

struct RotationTest : MachinesTest {
    // Builds a saw in the middle of an open field. It rotates clockwise, starting from east.
    void SetUp() override {
        Build({"R....", ".....", "..s..", ".....", "....."}, {{'s', "saw_rotating_wood"}}, [this](LevelDefinition&) {
            Object("s")->SetStartDirection(Direction::East);
            Object("s")->rotationalMovement.emplace();
            Object("s")->rotationalMovement->speed = 1;
            Object("s")->rotationalMovement->isClockwise = true;
        });
        // Stops at the first tick on which the saw rotates, so the tests begin with a saw in
        // motion.
        while (!Rotation().IsRotating())
            Tick();
    }
    RotationalMovementComponent& Rotation() { return *Entity("s")->rotationalMovementComponent; }
};

TEST_F(RotationTest, RevolutionsEndWhereTheyBegan) {
    const float start = Rotation().Rotation();
    Tick();
    // At speed 1 the saw turns 3.75 degrees per tick, so a revolution takes 360 / 3.75 = 96 ticks.
    EXPECT_FLOAT_EQ(Rotation().Rotation(), RotationalMovementComponent::NormalizedRotation(start + 3.75f));
    // These 95 ticks and the one before complete the first revolution, and 50 more follow. The
    // comparison is exact, so no rounding error may build up over the 51 revolutions.
    Tick(95 + 96 * 50);
    EXPECT_EQ(Rotation().Rotation(), start);
}

TEST_F(RotationTest, RestsAtMultiplesOf45Degrees) {
    struct Case {
        float from;
        float rest;
    };
    // The saw goes to the nearest multiple of 45. Halfway between 90 and 135, 112.5 rests at 90.
    // 338 is 22 degrees from 360 and 23 from 315, so it wraps to 0. 180 is already at rest and
    // needs no easing.
    for (const auto [from, rest] : {Case{100, 90}, {112.5f, 90}, {350, 0}, {30, 45}, {338, 0}, {180, 180}}) {
        SCOPED_TRACE(from);
        Rotation().RotateTo(from);
        // The previous case left the saw at rest, so it has to be started before it can be
        // stopped.
        Rotation().StartRotation();
        Rotation().StopRotation();
        EXPECT_EQ(Rotation().IsEasing(), from != rest);
        Tick(12);
        EXPECT_EQ(Rotation().Rotation(), rest);
        EXPECT_FALSE(Rotation().IsEasing());
    }
}

TEST_F(RotationTest, ReversesAtMostOncePerTick) {
    // The argument tells whether to turn clockwise. The saw already does, so this call leaves the
    // reversal of this tick unused.
    Rotation().Reverse(true);
    EXPECT_TRUE(Rotation().IsClockwise());
    Rotation().Reverse(false);
    // The second reversal in the same tick is ignored, and the saw stays counterclockwise.
    Rotation().Reverse(true);
    EXPECT_FALSE(Rotation().IsClockwise());
}

} // namespace

} // namespace warren
