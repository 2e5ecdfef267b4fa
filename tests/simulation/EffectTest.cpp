/*
 * Checks how fire, ice, poison and charm change entities, cancel each other and pass from one
 * entity to another. A typical test builds a small level, lets it spawn, queues an effect with the
 * rabbit as its source and ticks once so that it takes hold, then reads the state of the
 * components. Repeated symbols get the ids g, gA, gB from left to right, and a symbol that stands
 * for two entities gives the second one the suffix 2.
 */
#include "simulation/LevelFixture.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

using BurnableComponentExtensions::IsBurning;
using EffectComponentExtensions::GetEffectComponent;

struct EffectTest : LevelFixture {
    void BuildAndSpawn(const std::vector<std::string>& rows, const Legend& legend,
                       const std::function<void(LevelDefinition&)>& prepare = {}) {
        Build(rows, legend, prepare);
        Tick(LevelEnvironment::SpawnCompleteTick);
    }

    // Queues the effect and spends one tick on applying it, which counts towards every duration
    // measured afterwards.
    void Affect(std::string_view id, ElementalType element) {
        GetEffectComponent(Entity(id), element)->QueueAffectByEntity(*Entity("R"));
        Tick();
    }
    bool IsAffected(std::string_view id, ElementalType element) {
        return GetEffectComponent(Entity(id), element)->isAffected;
    }

    // Places the entity next to the other one, so that they touch.
    void MoveTo(std::string_view id, std::string_view otherId, float distance) {
        Entity(id)->positionTracker->UpdatePosition(Entity(otherId)->WorldCenter() + Vector2{distance, 0});
    }
};

TEST_F(EffectTest, FireDestroysAnEntityAfterItsDuration) {
    BuildAndSpawn({"R.c.c"}, {{'c', "crate_wood"}});
    Affect("c", ElementalType::Fire);
    // With the tick inside Affect, the crate is gone after 1 + 47 = 48 ticks; in slow time below
    // it is 1 + 95 = 96.
    Tick(46);
    EXPECT_TRUE(IsBurning(Entity("c")));
    Tick();
    EXPECT_FALSE(Entity("c"));
    EXPECT_TRUE(game.Environment().EntityWithName("fire"));
    Tick(30);
    EXPECT_FALSE(game.Environment().EntityWithName("fire"));

    // The fire takes twice as many ticks in slow time.
    game.Environment().SetSyncedDeltaTicks(1);
    Affect("cA", ElementalType::Fire);
    Tick(94);
    EXPECT_TRUE(Entity("cA"));
    Tick();
    EXPECT_FALSE(Entity("cA"));
}

TEST_F(EffectTest, FireSpreadsByContact) {
    BuildAndSpawn({"Rc..c"}, {{'c', "crate_wood"}});
    Affect("c", ElementalType::Fire);
    // Standing in the next cell is not contact; the push that follows is.
    EXPECT_FALSE(IsBurning(Entity("R")));
    Move("E");
    EXPECT_TRUE(IsBurning(Entity("R")));
    // The pushed crate stops in cell 2, so cell 3 still separates it from the crate in cell 4.
    EXPECT_FALSE(IsBurning(Entity("cA")));
}

TEST_F(EffectTest, APusherDoesNotCatchFireFromACrateThatThrowsItBack) {
    // Only the pit in cell 3 can set the crate alight, so a burning c2 shows that it reached the
    // pit, while the rabbit must end in cell 1 unharmed.
    Build({"Ricp"}, {{'i', "ground_ice"}, {'c', "ground_ice crate_wood"}, {'p', "element_pit_fire"}});
    Move("E");
    Tick(20);
    EXPECT_TRUE(IsBurning(Entity("c2")));
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_FALSE(IsBurning(Entity("R")));
}

TEST_F(EffectTest, FireAndIcePutEachOtherOut) {
    BuildAndSpawn({"R.g.."}, {{'g', "goat"}});
    Affect("g", ElementalType::Ice);
    EXPECT_TRUE(IsAffected("g", ElementalType::Ice));
    // Fire on a frozen goat only thaws it, and a second fire is needed to set it alight. Ice on a
    // burning goat likewise only puts the fire out.
    Affect("g", ElementalType::Fire);
    EXPECT_FALSE(IsAffected("g", ElementalType::Ice));
    EXPECT_FALSE(IsBurning(Entity("g")));
    Affect("g", ElementalType::Fire);
    EXPECT_TRUE(IsBurning(Entity("g")));
    Affect("g", ElementalType::Ice);
    EXPECT_FALSE(IsBurning(Entity("g")));
    EXPECT_FALSE(IsAffected("g", ElementalType::Ice));
}

TEST_F(EffectTest, TouchingFireAndIceTogetherHasNoEffect) {
    BuildAndSpawn({"R.g..g..g"}, {{'g', "goat"}});
    Affect("gA", ElementalType::Fire);
    Affect("gB", ElementalType::Ice);
    MoveTo("gA", "g", 0.4f);
    MoveTo("gB", "g", -0.4f);
    // The goats were moved by hand, so the overlaps have to be brought up to date before the
    // touching entities are looked up.
    game.Environment().overlapWorld.Step();
    EffectComponentExtensions::QueueAffectByTouchingEntitiesIfNeeded(*Entity("g"), nullptr);
    // Updating just these two components handles the queued effects without letting the rest of
    // the level run, so no goat can walk away in between.
    Entity("g")->burnableComponent->SyncedUpdate(0, 2);
    Entity("g")->freezableComponent->SyncedUpdate(0, 2);
    EXPECT_FALSE(IsBurning(Entity("g")));
    EXPECT_FALSE(IsAffected("g", ElementalType::Ice));
}

TEST_F(EffectTest, AFrozenEnemySlidesAndIsImmuneToPoison) {
    BuildAndSpawn({"R.g..g"}, {{'g', "goat"}});
    const MovementComponent& movement = *Entity("g")->movementComponent;
    const int duration = movement.moveDurationInTicks;
    // If the step duration were 4 from the start, the check after freezing would prove nothing.
    ASSERT_NE(duration, 4);

    Affect("g", ElementalType::Ice);
    EXPECT_EQ(movement.moveDurationInTicks, 4);
    EXPECT_EQ(Entity("g")->characterComponent->status, CharacterComponent::Status::Frozen);
    // Makes gA a source of poison, so that the answer depends only on whether g is frozen.
    Affect("gA", ElementalType::Poison);
    EXPECT_FALSE(Entity("g")->poisonableComponent->ShouldAffectByEntity(*Entity("gA")));

    // Freezing the goat a second time must not overwrite the saved step duration with that of a frozen goat.
    Affect("g", ElementalType::Ice);
    // A single fire has to undo both freezes.
    Affect("g", ElementalType::Fire);
    EXPECT_EQ(movement.moveDurationInTicks, duration);
    EXPECT_EQ(Entity("g")->characterComponent->status, CharacterComponent::Status::None);
    EXPECT_TRUE(Entity("g")->poisonableComponent->ShouldAffectByEntity(*Entity("gA")));
}

TEST_F(EffectTest, AnEnemyThatFreezesInAWebGetsStuckAgain) {
    BuildAndSpawn({"R....", "...g.", "....."}, {{'g', "spiderweb goat"}});
    LevelEntity& goat = *Entity("g2");
    // Trying to leave the web starts the attempt that the freeze has to break off.
    MovementComponentExtensions::QueueMoveByEntity(goat, Direction::East, &goat);
    Tick(2);
    ASSERT_TRUE(goat.groundedComponent->IsAttemptingToUnstick());
    Affect("g2", ElementalType::Ice);
    Tick(60);
    EXPECT_TRUE(goat.groundedComponent->isStuck);
    EXPECT_FALSE(goat.groundedComponent->IsAttemptingToUnstick());
}

TEST_F(EffectTest, FreezingPausesTheFuseOfABomb) {
    BuildAndSpawn({"R.b..."}, {{'b', "bomb"}});
    TriggerComponent& fuse = *Entity("b")->triggerComponent;
    fuse.TriggerByEntity(*Entity("R"));
    Tick(10);
    Affect("b", ElementalType::Ice);
    // Read after the tick inside Affect, when the bomb is already frozen, so the count must not
    // change from here on.
    const int ticks = fuse.timeScaledTicksSinceTrigger;
    Tick(100);
    EXPECT_EQ(fuse.timeScaledTicksSinceTrigger, ticks);
    Affect("b", ElementalType::Fire); // thaws the bomb
    Tick(40);
    EXPECT_FALSE(Entity("b"));
}

TEST_F(EffectTest, CharmDecidesWhichCharactersAreEnemies) {
    // Calls Build without the spawn ticks, so that the first pass of the loop sees the characters
    // before they have spawned.
    Build({"R.g.g.c"}, {{'g', "goat"}, {'c', "crate_wood"}},
          [this](LevelDefinition&) { Object("gA")->startFeatureMask = static_cast<uint32_t>(StartFeature::Charmed); });
    const auto areEnemies = [this](std::string_view a, std::string_view b) {
        return Entity(a)->charmableComponent->IsEnemy(Entity(b));
    };
    // The relations must be the same before and after spawning.
    for (int i = 0; i < 2; ++i) {
        // The plain goat is an enemy of both the rabbit and the charmed goat, the charmed goat
        // sides with the rabbit, and a crate is nobody's enemy.
        EXPECT_TRUE(areEnemies("g", "R"));
        EXPECT_TRUE(areEnemies("g", "gA"));
        EXPECT_FALSE(areEnemies("gA", "R"));
        EXPECT_FALSE(areEnemies("g", "c"));
        Tick(LevelEnvironment::SpawnCompleteTick);
    }
}

TEST_F(EffectTest, FireCanPassToTheDestroyer) {
    BuildAndSpawn({"R.c..c"}, {{'c', "crate_wood"}});
    Entity("c")->burnableComponent->affectOnDestroy = true;
    Affect("c", ElementalType::Fire);
    // The crates are three cells apart, so the fire can reach cA only through the destruction and
    // not by contact.
    Entity("c")->destroyComponent->DestroyByEntity(*Entity("cA"));
    Tick();
    EXPECT_TRUE(IsBurning(Entity("cA")));
}

TEST_F(EffectTest, ReusedEntitiesHaveTheRulesOfTheTemplate) {
    BuildAndSpawn({"R.g"}, {{'g', "goat"}});
    LevelEntity& goat = *Entity("g");
    const int duration = goat.movementComponent->moveDurationInTicks;
    Affect("g", ElementalType::Ice);
    // The reset has to undo all of this: the freeze with its changed step duration, two altered
    // flags and a poison that is still queued.
    goat.poisonableComponent->isHurtByEffect = false;
    goat.poisonableComponent->isImmune = true;
    goat.poisonableComponent->QueueAffectByEntity(*Entity("R"));

    game.Manager().ResetEnvironment({.randomSeed = 1});
    // The extra tick gives a poison left in the queue the chance to take hold and fail the test.
    Tick(LevelEnvironment::SpawnCompleteTick + 1);
    // The same address proves that the entity was reused; with a new one, the checks below would
    // say nothing about leftovers.
    ASSERT_EQ(Entity("g"), &goat);
    EXPECT_FALSE(goat.freezableComponent->isAffected);
    EXPECT_TRUE(goat.poisonableComponent->isHurtByEffect);
    EXPECT_FALSE(goat.poisonableComponent->isImmune);
    EXPECT_FALSE(goat.poisonableComponent->isAffected);
    EXPECT_EQ(goat.movementComponent->moveDurationInTicks, duration);
}

} // namespace warren
