/*
 * Checks how things are destroyed and what follows: explosions and their chains, sounds, death
 * animations, and the flight of projectiles. Destruction has two stages, and the tests tell them
 * apart: an entity is first marked as destroyed, and it leaves the level some ticks later, when
 * its lookup gives null. Tests either destroy an entity directly in the name of another one, ask
 * `ShouldDestroyByEntity` without changing anything, or let a turret shoot and wait. The number of
 * ticks waited is part of what is tested.
 */
#include "simulation/DestroySystem.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/movement/EasingComponent.h"

namespace warren {

struct DestructionTest : LevelFixture {
    void BuildAndSpawn(const std::vector<std::string>& rows, const Legend& legend,
                       const std::function<void(LevelDefinition&)>& prepare = {}) {
        Build(rows, legend, prepare);
        Tick(LevelEnvironment::SpawnCompleteTick);
        game.Environment().localPlayer->SetVulnerable(true);
    }

    // False means that the entity has left the level. One that is destroyed but still plays its
    // death animation exists.
    bool Exists(std::string_view id) { return Entity(id) != nullptr; }
    size_t CountOf(std::string_view name) { return game.Environment().EntitiesWithName(name).size(); }

    // Both entities must be in the level. The destroyer matters, because the effect can depend on
    // it: explosives that are destroyed by water don't explode.
    void Destroy(std::string_view id, std::string_view destroyerId) {
        Entity(id)->destroyComponent->DestroyByEntity(*Entity(destroyerId));
    }

    // The number of ticks until the entity has left the level.
    int TicksUntilGone(std::string_view id) {
        int ticks = 0;
        // The limit keeps a test from hanging if the entity never leaves. The result is 500 in
        // that case.
        while (Exists(id) && ticks < 500) {
            Tick();
            ++ticks;
        }
        return ticks;
    }
};

TEST_F(DestructionTest, ABombHitsTheFourNeighbouringTiles) {
    BuildAndSpawn({".cdc..", "R.#b.t", "...sc."},
                  {{'b', "bomb"}, {'c', "crate_wood"}, {'d', "crate_tnt"}, {'s', "wall_stone"}, {'t', "crate_tnt"}});
    Destroy("b", "b");
    // Ids are given from the bottom row up and from left to right, so "c" is at (4, 0), "cA" at
    // (1, 2) and "cB" at (3, 2), right above the bomb. The neighbours are marked at once, before a
    // tick has passed.
    for (const char* beside : {"cB", "s"})
        EXPECT_TRUE(DestroyComponentExtensions::IsDestroyed(Entity(beside))) << beside;
    for (const char* farther : {"c", "cA", "d", "t"})
        EXPECT_FALSE(DestroyComponentExtensions::IsDestroyed(Entity(farther))) << farther;
    Tick();
    // One explosion on the tile of the bomb and one on each of its four neighbours, including the
    // empty tile and the wall, which survives.
    EXPECT_EQ(CountOf("explosion"), 5u);
    EXPECT_TRUE(Exists("#"));
    EXPECT_FALSE(Exists("cB"));
    Tick(30);
    EXPECT_EQ(CountOf("explosion"), 0u);
}

TEST_F(DestructionTest, AChainOfExplosionsFinishesWithinATick) {
    // The bomb is at x = 3 and the crates are at 4 to 6, so the explosions reach from 2 to 7 in
    // this row, and from 3 to 6 in the two rows beside it.
    BuildAndSpawn({"R..bttt."}, {{'b', "bomb"}, {'t', "crate_tnt"}});
    Destroy("b", "b");
    EXPECT_TRUE(DestroyComponentExtensions::IsDestroyed(Entity("tB")));
    Tick();
    // The explosions cover six tiles of the row, and four tiles each of the rows above and below. A tile that is hit
    // several times shows only one explosion.
    EXPECT_EQ(CountOf("explosion"), 6u + 8u);
}

// If all explosions were nested in each other, they would overflow the stack.
TEST_F(DestructionTest, ManyExplosionsDoNotOverflowTheStack) {
    constexpr int Size = 30;
    std::vector<std::string> rows(Size, std::string(Size, 't'));
    // The rabbit stands below the left end of the crates, in a row that otherwise has no ground.
    rows.push_back("R" + std::string(Size - 1, ' '));
    BuildAndSpawn(rows, {{'t', "crate_tnt"}});
    // The next check would also pass for a level without crates, so this one makes sure that all
    // 900 are there.
    ASSERT_EQ(CountOf("crate_tnt"), Size * Size);
    Destroy("t", "t");
    Tick();
    EXPECT_EQ(CountOf("crate_tnt"), 0u);
}

TEST_F(DestructionTest, EachExplosionIsHeardOnce) {
    BuildAndSpawn({"R...t"}, {{'t', "crate_tnt wall_shield"}});
    int bangs = 0;
    const Subscription cues = game.Environment().onCue.Add(
        [&bangs](const Cue& cue) { bangs += cue.kind == Cue::Kind::Sound && cue.name == "explosion" ? 1 : 0; });
    Destroy("t", "t");
    Tick();
    EXPECT_EQ(bangs, 1) << "the explosion must be heard without delay";
    // Further ticks must not repeat the sound, although the explosion is still in the level.
    Tick(2);
    EXPECT_EQ(bangs, 1);
    Entity("R")->explosionComponent->Explode(false);
    Tick(2);
    EXPECT_EQ(bangs, 2);
}

TEST_F(DestructionTest, SinkingObjectsMakeNoDestroySound) {
    for (const Theme realm : {Theme::Forest, Theme::Hell, Theme::Snow}) {
        // The theme has to be set before the level is built. It decides what the rabbit's push at
        // the end of the row does to the crate.
        theme = realm;
        BuildAndSpawn({"c.t.Rm "}, {{'c', "crate_wood"}, {'t', "turret_wood_arrow"}, {'m', "crate_metal"}});
        std::map<std::string, int> heard;
        const Subscription cues = game.Environment().onCue.Add([&heard](const Cue& cue) {
            if (cue.kind == Cue::Kind::Sound)
                ++heard[std::string(cue.name)];
        });
        // Both things are wooden, so the sound is heard twice. This shows that destruction
        // normally has a sound, in all three themes.
        Destroy("c", "R");
        Destroy("t", "R");
        EXPECT_EQ(heard["wood_destroy"], 2) << NameOf(realm);
        // The rabbit pushes the metal crate from cell 5 over the gap in cell 6. The crate sinks
        // silently, except in the theme with lava, where it is heard being destroyed.
        Move("E");
        Tick(10);
        EXPECT_EQ(heard["metal_destroy"], realm == Theme::Hell ? 1 : 0) << NameOf(realm);
    }
}

TEST_F(DestructionTest, ExplosionsDoNotCrossAShield) {
    BuildAndSpawn(
        {"R.bs..tc"},
        {{'b', "bomb"}, {'s', "crate_wood wall_shield"}, {'t', "crate_tnt wall_shield"}, {'c', "crate_wood"}});
    Destroy("b", "b");
    EXPECT_FALSE(DestroyComponentExtensions::IsDestroyed(Entity("s")));
    Destroy("t", "t");
    Tick();
    EXPECT_TRUE(Exists("c"));
    // The bomb shows its five explosions, also on the shielded tile next to it. The crate with its
    // own shield shows one, because its explosion can't get out, and so the crate beside it
    // survives.
    EXPECT_EQ(CountOf("explosion"), 5u + 1u);
}

TEST_F(DestructionTest, ExplosivesThatFallIntoWaterDoNotExplode) {
    BuildAndSpawn({"R.tc"}, {{'t', "crate_tnt"}, {'c', "crate_wood"}});
    // The water is put into the cell of the explosive and acts as its destroyer. An explosion
    // would have hit the crate next to it.
    LevelEntity* water = game.Environment().AddLevelEntity("water", {2, 0});
    Entity("t")->destroyComponent->DestroyByEntity(*water);
    EXPECT_FALSE(DestroyComponentExtensions::IsDestroyed(Entity("c")));
}

TEST_F(DestructionTest, ExplosivesOverLavaExplodeWhileTheLevelIsBuilt) {
    theme = Theme::Hell;
    for (const std::string explosive : {"bomb", "crate_tnt"}) {
        Build({"R.x"}, {{'x', "~" + explosive}});
        // Nothing destroys the explosive here. Being placed over lava has to be enough.
        Tick(40);
        EXPECT_FALSE(Entity("x")) << explosive;
    }
}

TEST_F(DestructionTest, AnEntityIsRemovedAfterItsDeathAnimation) {
    BuildAndSpawn({"R.ggg", "....."}, {{'g', "goat"}});
    std::vector<std::string> told;
    game.Environment().destroySystem->onEntityWillDestroy.AddForever(
        [&told](LevelEntity*, LevelEntity& entity) { told.push_back("will " + entity.Id()); });
    game.Environment().destroySystem->onEntityDidDestroy.AddForever(
        [&told](LevelEntity*, LevelEntity& entity) { told.push_back("did " + entity.Id()); });

    Destroy("g", "R");
    // An entity that is already destroyed refuses a second destroyer, so its animation and its
    // events don't start again.
    EXPECT_FALSE(Entity("g")->destroyComponent->ShouldDestroyByEntity(*Entity("R")));
    EXPECT_EQ(TicksUntilGone("g"), 16);
    EXPECT_EQ(told, (std::vector<std::string>{"will g", "did g"}));

    // The animation is measured in synced ticks and not in calls of `Tick`. At 2 per tick it took
    // 16 ticks, and at 1 per tick it takes 32.
    game.Environment().SetSyncedDeltaTicks(1);
    Destroy("gA", "R");
    EXPECT_EQ(TicksUntilGone("gA"), 32);

    // The entity isn't removed while it is sinking.
    game.Environment().SetSyncedDeltaTicks(2);
    Destroy("gB", "R");
    Entity("gB")->sinkableComponent->isSinking = true;
    // 40 ticks are more than twice the 16 that the animation takes at this pace, so it is the
    // sinking that keeps the entity here.
    Tick(40);
    EXPECT_TRUE(Exists("gB"));
}

TEST_F(DestructionTest, TemplatesLimitWhatCanDestroyAnEntity) {
    BuildAndSpawn({"R.wgm"}, {{'w', "wall_wood"}, {'g', "goat"}, {'m', "crate_metal"}});
    // These checks ask and change nothing, so the same wall can be tested against several entities
    // in turn.
    const DestroyComponent& wall = *Entity("w")->destroyComponent;
    EXPECT_FALSE(wall.ShouldDestroyByEntity(*Entity("g")));
    EXPECT_TRUE(wall.ShouldDestroyByEntity(*Entity("w")));
    EXPECT_TRUE(wall.ShouldDestroyByEntity(*game.Environment().AddLevelEntity("fire", {0, 0})));

    // Nothing hurts the player before the round starts.
    Entity("R")->SetVulnerable(false);
    EXPECT_FALSE(Entity("R")->destroyComponent->ShouldDestroyByEntity(*Entity("g")));
}

TEST_F(DestructionTest, ASawDestroysASofterOneThatDestroysIt) {
    BuildAndSpawn({"R.w.m.v.r"},
                  {{'w', "saw_wood"}, {'m', "saw_metal"}, {'v', "saw_wood"}, {'r', "saw_rotating_wood"}});
    Destroy("w", "m");
    EXPECT_FALSE(DestroyComponentExtensions::IsDestroyed(Entity("m")));
    // The first metal saw survived because it was the destroyer. Now the wooden saw "v" is the
    // destroyer of the harder one, and it perishes with it. "w" can't be used again, as it is
    // already destroyed.
    Destroy("m", "v");
    EXPECT_TRUE(DestroyComponentExtensions::IsDestroyed(Entity("v")));
}

struct ProjectileTest : DestructionTest {
    // The turret `t` shoots to the east from the start.
    void BuildWithTurret(const std::vector<std::string>& rows, Legend legend, const std::string& turret) {
        // The legend is passed by value, so the turret can be added without changing the one of
        // the caller.
        legend['t'] = turret;
        BuildAndSpawn(rows, legend, [this](LevelDefinition&) { Object("t")->SetStartDirection(Direction::East); });
    }

    // Returns the first projectile found, or null if none is in flight. With several in the air, a
    // test must keep the one it means in a variable.
    LevelEntity* Projectile() {
        for (LevelEntity* entity : game.Environment().AllEntities()) {
            if (entity->projectileComponent)
                return entity;
        }
        return nullptr;
    }
};

TEST_F(ProjectileTest, ATurretShootsFourTimesPerRevolution) {
    BuildWithTurret({"R", " ", " ", "t"}, {}, "turret_metal_arrow");
    int shots = 0;
    // Counts projectiles when they are added, so those that have already ended their flight are
    // included.
    game.Environment().onEntityAdded.AddForever(
        [&shots](LevelEntity& entity) { shots += entity.projectileComponent != nullptr; });
    Tick(96);
    EXPECT_EQ(shots, 4);
}

TEST_F(ProjectileTest, AnArrowKillsSoftBodiesAndStopsAtAWall) {
    BuildWithTurret({"t.g.#g", "R....."}, {{'g', "goat"}}, "turret_metal_arrow");
    Tick(2);
    // The handle becomes false once the arrow has left the level, so it can be tested later, when
    // a plain pointer might no longer be valid.
    const LivingEntity arrow = Projectile();
    ASSERT_TRUE(arrow);
    Tick(50);
    // The goat may still be playing its death animation or may already be gone. Both mean that it
    // was hit, and the arrow must have flown on.
    EXPECT_TRUE(DestroyComponentExtensions::IsDestroyed(Entity("g")) || !Exists("g"));
    EXPECT_TRUE(arrow);
    // The arrow reaches the wall in cell 4 and ends there, so the goat behind it in cell 5 stays
    // alive.
    Tick(15);
    EXPECT_FALSE(arrow);
    EXPECT_TRUE(Exists("gA"));
}

TEST_F(ProjectileTest, AFlightEndsAfterItsDistance) {
    BuildWithTurret({"t", "R"}, {}, "turret_metal_arrow");
    Tick(2);
    const LivingEntity arrow = Projectile();
    Tick(190);
    ASSERT_TRUE(arrow);
    // The level is one tile wide, so the arrow has flown far beyond its edge. The distance ends
    // the flight at x = 11, which is reached within the next 4 ticks.
    EXPECT_NEAR(arrow.Get()->WorldCenter().x, 11, 0.2f);
    Tick(4);
    EXPECT_FALSE(arrow);
}

TEST_F(ProjectileTest, AShieldOverTheTurretStopsItsShots) {
    BuildWithTurret({"t.c", "R.."}, {{'c', "crate_wood"}}, "turret_metal_bomb wall_shield");
    // This is time enough for several shots. The crate two tiles away would be hit if one got
    // through.
    Tick(200);
    EXPECT_TRUE(Exists("c"));
}

TEST_F(ProjectileTest, ProjectilesTakeTheElementOfAPit) {
    BuildWithTurret({"t.p...c", "R......"}, {{'p', "element_pit_fire"}, {'c', "crate_wood"}}, "turret_metal_arrow");
    Tick(2);
    const LivingEntity arrow = Projectile();
    // The arrow reaches the pit in cell 2 and is replaced by another entity. That is why the old
    // handle becomes false and the projectile is looked up again.
    Tick(22);
    EXPECT_FALSE(arrow);
    const LevelEntity* fire = Projectile();
    ASSERT_NE(fire, nullptr);
    EXPECT_EQ(fire->entityName, "projectile_fire");
    EXPECT_EQ(fire->projectileComponent->shooter.Get(), Entity("t"));
    // The new projectile continues the old flight: it has the same shooter, the same direction and
    // the same end at x = 11, and doesn't start a full distance at the pit.
    EXPECT_NEAR(fire->easingComponent->EaseEndPosition().x, 11, 0.001f);
    EXPECT_EQ(fire->projectileComponent->direction, Direction::East);
    Tick(130);
    EXPECT_FALSE(Exists("c"));
}

TEST_F(ProjectileTest, AShotMayReleaseAPitFromItsContainer) {
    BuildAndSpawn({"t.c", "R.."}, {{'t', "turret_metal_bomb"}, {'c', "crate_wood"}}, [this](LevelDefinition& level) {
        Object("t")->SetStartDirection(Direction::East);
        // The pit is hidden in the crate and has an id of its own, so it can be found once the
        // bomb has destroyed the crate.
        level.SetContainedObject(Object("c"),
                                 ContainedTileObject{.id = "pit", .name = "element_pit_fire", .startFeatureMask = {}});
    });
    Tick(60);
    EXPECT_FALSE(Exists("c"));
    EXPECT_TRUE(Exists("pit"));
}

TEST_F(ProjectileTest, OnlySolidEntitiesAtTheSameHeightStopAProjectile) {
    BuildWithTurret({"t......", "Rc.p..."}, {{'c', "crate_wood"}, {'p', "element_pit_ice"}}, "turret_metal_fire");
    Tick(2);
    LevelEntity* projectile = Projectile();
    // Asks about a hit without any contact, so the crate and the pit can stay in another row than
    // the projectile.
    const auto ends = [projectile](const LevelEntity* other) {
        return projectile->destroyComponent->ShouldDestroyByEntity(*other);
    };
    EXPECT_TRUE(ends(Entity("c")));
    EXPECT_FALSE(ends(Entity("p")));
    EXPECT_FALSE(ends(Entity("t"))); // a projectile doesn't hit its own shooter, unless the shooter runs into it
    Entity("c")->collisionComponent->isSolid = false;
    EXPECT_FALSE(ends(Entity("c")));
    // The crate must be solid again, so that the last answer depends on the height alone: the
    // projectile is now flat and the crate isn't.
    Entity("c")->collisionComponent->isSolid = true;
    projectile->flatnessComponent->isFlat = true;
    EXPECT_FALSE(ends(Entity("c")));
}

TEST_F(ProjectileTest, ARoundIsTheSameAfterAReset) {
    BuildWithTurret({"t..p.c.d", "b.g.....", "R..s.t.."},
                    {{'p', "element_pit_fire"},
                     {'c', "crate_wood"},
                     {'d', "crate_tnt"},
                     {'b', "bomb"},
                     {'g', "goat"},
                     {'s', "snowman"}},
                    "turret_wood_arrow");
    // Joins descriptions of the whole level, taken every 10 ticks over 400 ticks. Comparing the
    // courses also finds a difference that has vanished again by the end.
    const auto play = [this] {
        std::string course;
        for (int i = 0; i < 40; ++i) {
            Tick(10);
            course += game.Environment().StateDescription();
        }
        return course;
    };
    // Repeats the steps of `BuildAndSpawn` after the reset. The first course is played on the
    // newly built level, so anything that outlives a reset would make a later one differ.
    const auto reset = [this] {
        game.Manager().ResetEnvironment({.randomSeed = 1});
        Tick(LevelEnvironment::SpawnCompleteTick);
        game.Environment().localPlayer->SetVulnerable(true);
    };
    const std::string first = play();
    for (int round = 2; round < 5; ++round) {
        reset();
        EXPECT_EQ(play(), first) << "round " << round;
    }
}

} // namespace warren
