/*
 * Plays out short fights between the rabbit and goats, snowmen, spikes and saws, and checks who
 * survives, where the attacker stands and how it recovers. Most tests make a first move, tick
 * until an attack starts or ends, and then compare cells and life signs. Coordinates count columns
 * from the left and rows from the bottom, so the last string of a level is row 0. Tests that loop
 * over cases build a new level for each of them.
 */
#include "simulation/LevelFixture.h"

#include "level/LocalBuilderItemManager.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {
namespace {

struct EnemiesTest : LevelFixture {
    // A destroyed entity can stay in the level for a while, for example while it falls, so finding
    // it by its id is not enough.
    bool IsAlive(std::string_view id) {
        const LevelEntity* entity = Entity(id);
        return entity && !DestroyComponentExtensions::IsDestroyed(entity);
    }

    AttackComponent& AttackOf(std::string_view id) { return *Entity(id)->attackComponent; }

    // Returns 0 if the condition already holds. When the limit runs out it returns limit + 1, so
    // 201 by default; callers that ignore the result notice a timeout only through their next
    // check.
    template<class Test> int TicksUntil(const Test& test, int limit = 200) {
        int ticks = 0;
        while (!test() && ticks++ < limit)
            Tick();
        return ticks;
    }
};

TEST_F(EnemiesTest, TheSpeedOfAGoatDecidesWhenItHits) {
    struct Case {
        int speed;
        int ticksUntilHit;
    };
    for (const auto& [speed, ticksUntilHit] : {Case{1, 25}, Case{2, 20}, Case{3, 13}}) {
        Build({"R...g"}, {{'g', "goat"}}, [this, speed](LevelDefinition&) { Object("g")->speed = speed; });
        // The rabbit steps to cell 1, so a goat that attacks from cell 2 stands right beside it.
        // The ticks are counted from the start of that attack to the rabbit's death.
        Move("E");
        TicksUntil([this] { return AttackOf("g").isAttacking; });
        EXPECT_EQ(CellOf("g"), Coordinate(2, 0));
        EXPECT_EQ(TicksUntil([this] { return !IsAlive("R"); }), ticksUntilHit) << "speed " << speed;
    }
}

TEST_F(EnemiesTest, GoatMissesARabbitThatStepsAside) {
    Build({"....", //
           "R..g"},
          {{'g', "goat"}});
    Move("E");
    TicksUntil([this] { return AttackOf("g").isAttacking; });
    // The attack is under way but has not landed yet, so the rabbit can still leave the cell.
    Tick(10);
    Move("N");
    TicksUntil([this] { return !AttackOf("g").isAttacking; });
    EXPECT_TRUE(IsAlive("R"));
}

TEST_F(EnemiesTest, GoatBreaksACrateButIsStunnedByAWall) {
    struct Case {
        std::string obstacle;
        const char* sound; // played when the goat hits an obstacle that it can't destroy
        const char* particles;
    };
    for (const auto& [obstacle, sound, particles] :
         {Case{"crate_wood", nullptr, nullptr}, Case{"wall_metal", "collision_metal", "SparkCollisionParticles"},
          Case{"wall_wood", "collision_wood_metal", "WoodCollisionParticles"}}) {
        // A null sound marks the case in which the goat breaks the obstacle and is not stunned.
        const bool isStunned = sound;
        // The blank row has no ground and keeps the goat away from the rabbit, so the attack is
        // started by hand.
        Build({"R.", "  ", "og"}, {{'g', "goat"}, {'o', obstacle}});
        Move("E");
        AttackOf("g").AttackInDirection(Direction::West);
        std::set<std::string> told;
        const Subscription cues = game.Environment().onCue.Add([&told](const Cue& cue) { told.emplace(cue.name); });
        Tick(18);
        // The guard also keeps the null pointers of the crate case away from contains, which would
        // build a string from them.
        if (isStunned) {
            EXPECT_TRUE(told.contains(sound)) << obstacle;
            EXPECT_TRUE(told.contains(particles)) << obstacle;
        }
        EXPECT_EQ(EntityAnimationExtensions::CurrentAnimationName(*Entity("g"), AnimationTrack::Primary) ==
                      "attack_stun",
                  isStunned)
            << obstacle;
        // The stun animation is checked halfway, after 18 ticks; the fate of the obstacle and the
        // cooldown only after 36.
        Tick(18);
        EXPECT_EQ(IsAlive("o"), isStunned) << obstacle;
        EXPECT_EQ(Entity("g")->cooldownComponent->IsCoolingDown(), isStunned) << obstacle;
    }
}

TEST_F(EnemiesTest, GoatThatDiesDuringItsAttackHitsNothingMore) {
    Build({"R.tg", //
           "...c"},
          {{'t', "crate_tnt"}, {'g', "goat"}, {'c', "crate_wood"}});
    Tick(20);
    // No move is made in this test, so the round has to be started explicitly.
    game.Manager().StartRound();
    AttackOf("g").AttackInDirection(Direction::West);
    // Saved now, because the crate of TNT may be gone once the goat has died.
    const Vector2 ahead = Entity("t")->WorldCenter();
    TicksUntil([this] { return !IsAlive("g"); });
    Tick();
    ASSERT_TRUE(Entity("g")) << "the dead goat must still be falling";
    // Puts the wooden crate where the goat was striking, so that any hit still to come from the
    // dead goat would destroy it.
    Entity("c")->movementComponent->SetCurrentLanding({ahead, game.Environment().GroundEntityAtPosition(ahead)});
    Tick(10);
    EXPECT_TRUE(IsAlive("c"));
}

TEST_F(EnemiesTest, GoatFindsTheWayAroundAndStaysOnTheGround) {
    for (const std::string obstacle :
         {"wall_metal", "lock_metal", "portal_wall_community", "portal_ground", "hole", "element_pit_fire"}) {
        // The obstacle blocks cell (2, 0), so the goat has to take the upper row and attacks the
        // rabbit in (1, 0) from (1, 1).
        Build({"....", //
               "R.og"},
              {{'g', "goat"}, {'o', obstacle}});
        Move("E");
        TicksUntil([this] { return AttackOf("g").isAttacking; });
        EXPECT_EQ(CellOf("g"), Coordinate(1, 1)) << obstacle;
    }

    // Cell 2 has no ground and there is no way around, so the goat must stay in cell 3 for all 200
    // ticks.
    Build({"R. g"}, {{'g', "goat"}});
    Move("E");
    Tick(200);
    EXPECT_EQ(CellOf("g"), Coordinate(3, 0));
    EXPECT_TRUE(IsAlive("R"));
}

TEST_F(EnemiesTest, GoatWaitsUntilTheFireInItsWayIsGone) {
    Build({"R..pg"}, {{'g', "goat"}, {'p', "element_pit_fire"}});
    Move("E");
    Tick(100);
    EXPECT_EQ(CellOf("g"), Coordinate(4, 0));
    // With the pit switched off, the goat can cross cell 3 and attack from cell 2.
    game.Environment().toggleSystem->QueueToggle(*Entity("p"), *Entity("p"));
    TicksUntil([this] { return AttackOf("g").isAttacking; });
    EXPECT_EQ(CellOf("g"), Coordinate(2, 0));
}

TEST_F(EnemiesTest, CharmedGoatFightsOnTheSideOfTheRabbit) {
    Build({"R.c.g"}, {{'g', "goat"}, {'c', "goat_charm"}});
    Move("E");
    TicksUntil([this] { return !IsAlive("g") || !IsAlive("c"); }, 400);
    // Exactly one of the two goats may be left; this fails both when neither has died and when
    // both have.
    EXPECT_NE(IsAlive("g"), IsAlive("c"));
    EXPECT_TRUE(IsAlive("R"));
}

TEST_F(EnemiesTest, SnowmanCrushesTheRabbitAgainstAWall) {
    Build({"#R....s"}, {{'s', "snowman"}});
    // Steps away and back, so the rabbit is again in cell 1 with the wall behind it when the
    // snowman comes.
    Move("EW");
    TicksUntil([this] { return AttackOf("s").isAttacking; });
    EXPECT_EQ(CellOf("s"), Coordinate(4, 0)); // the snowman begins its charge three tiles away from the rabbit
    TicksUntil([this] { return !AttackOf("s").isAttacking; });
    EXPECT_FALSE(IsAlive("R"));
    EXPECT_TRUE(Entity("s")->cooldownComponent->IsCoolingDown());
    Tick(1);
    EXPECT_FALSE(Entity("s")->collisionComponent->isCrushEnabled);
}

TEST_F(EnemiesTest, SnowmanFinishesItsChargeAndThenRests) {
    Build({"...", "...", "...", "R..", "..s"}, {{'s', "snowman"}});
    // The rabbit ends where it began, in (0, 1), and leaves column 0 only once the charge has
    // started.
    Move("SN");
    const auto animation = [this] {
        return EntityAnimationExtensions::CurrentAnimationName(*Entity("s"), AnimationTrack::Primary);
    };
    TicksUntil([this] { return AttackOf("s").isAttacking; });
    Move("E");
    while (AttackOf("s").isAttacking) {
        // The cooldown can begin before isAttacking is cleared, so the expected animation depends
        // on the cooldown and not on the attack.
        ASSERT_EQ(animation(), Entity("s")->cooldownComponent->IsCoolingDown() ? "cooldown" : "attack");
        Tick();
    }
    EXPECT_EQ(CellOf("s"), Coordinate(0, 3));
    EXPECT_EQ(animation(), "cooldown");
}

TEST_F(EnemiesTest, SnowmanDoesNotChargeAtAWall) {
    Build({"R.#s"}, {{'s', "snowman"}});
    Move("E");
    Tick(200);
    EXPECT_EQ(CellOf("s"), Coordinate(3, 0));
    EXPECT_TRUE(IsAlive("R"));
}

TEST_F(EnemiesTest, RisingSpikesKillTheRabbitOnThem) {
    Build({"Rs."}, {{'s', "spikes_stone"}},
          [this](LevelDefinition&) { Object("s")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState); });
    // The spikes start switched off, so stepping on them is harmless at first; they must rise
    // later without a toggle from the test.
    Move("E");
    EXPECT_TRUE(IsAlive("R"));
    TicksUntil([this] { return !IsAlive("R"); });
    EXPECT_FALSE(IsAlive("R"));
    EXPECT_TRUE(AttackOf("s").isAttacking);
}

TEST_F(EnemiesTest, SawCannotCutHarderObjects) {
    struct Case {
        std::string saw;
        std::string crate;
        bool isCut;
    };
    for (const auto& [saw, crate, isCut] :
         {Case{"saw_wood", "crate_wood", true}, Case{"saw_wood", "crate_stone", false},
          Case{"saw_metal", "crate_stone", true}}) {
        // The saw travels along the bottom row from cell 0 to cell 4 and so has to pass the crate
        // in cell 3.
        Build({"R....", "s..c."}, {{'s', saw}, {'c', crate}},
              [this](LevelDefinition&) { Object("s")->positionalMovement = PositionalMovement(Coordinate(4, 0)); });
        Move("E");
        Tick(150);
        EXPECT_EQ(!IsAlive("c"), isCut) << saw << " and " << crate;
    }
}

TEST_F(EnemiesTest, SawCannotCutObjectsUnderAShield) {
    Build({"R....", //
           "s..c."},
          {{'s', "saw_metal"}, {'c', "crate_wood"}}, [this](LevelDefinition& level) {
              Object("s")->positionalMovement = PositionalMovement(Coordinate(4, 0));
              const TileObjectPtr shield = LocalBuilderItemManager::GetTileObject("wall_shield");
              shield->id = "shield";
              // The shield shares the cell of the crate. A metal saw cuts even a stone crate in
              // the test before, so a wooden one can survive only through the shield.
              shield->startCoordinate = Object("c")->startCoordinate;
              level.Insert(shield);
          });
    Move("E");
    Tick(150);
    EXPECT_TRUE(IsAlive("c"));
}

TEST_F(EnemiesTest, SawStaysOnItsRodAndIsRemovedWithIt) {
    Build({"R....", ".....", "..r..", "....."}, {{'r', "saw_rotating_stone"}},
          [this](LevelDefinition&) { Object("r")->rotationalMovement = RotationalMovement{{2}, true}; });
    Move("E");
    for (int i = 0; i < 100; ++i) {
        Tick();
        // Checked after each tick, so that a drift in the middle of the rotation shows up too.
        EXPECT_NEAR(Entity("r-saw")->DistanceTo(*Entity("r")), 1, 0.001f);
    }
    // Removing only the rod has to take the saw with it.
    game.Environment().RemoveEntity(*Entity("r"));
    EXPECT_FALSE(Entity("r-saw"));
}

} // namespace
} // namespace warren
