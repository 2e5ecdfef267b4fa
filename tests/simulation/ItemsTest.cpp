/*
 * Plays small drawn levels to check what the rabbit's items, containers and quest targets do. A
 * test draws a level with Build, where a legend symbol also serves as the id of its object, then
 * alternates between Move, which walks the rabbit until it rests, and Tick, which gives effects
 * time to start or wear off. Results are read from the components of the entities and from the
 * round result. Entities are looked up by id after such steps, because pickups, destruction and
 * resets remove or recreate them.
 */
#include "simulation/LevelFixture.h"

#include "simulation/entities/Cues.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/items/QuestTargetComponent.h"

namespace warren {
namespace {

struct ItemsTest : LevelFixture {
    ItemInventoryComponent& Inventory() { return *Entity("R")->itemInventoryComponent; }

    // Puts an object into a container of the level definition. Call it from the `prepare` step of
    // Build: the definition exists by then, but the entities that are made from it do not.
    void Contain(std::string_view containerId, const std::string& name, const std::string& id) {
        definition->SetContainedObject(Object(containerId),
                                       ContainedTileObject{.id = id, .name = name, .startFeatureMask = {}});
    }
};

TEST_F(ItemsTest, AnItemMovesFromTheLevelToTheInventory) {
    // The key lies on the second tile to the east, so the first move must leave it alone.
    Build({"R.k."}, {{'k', "key_metal"}});
    Move("E");
    EXPECT_TRUE(Entity("k"));
    Move("E");
    EXPECT_FALSE(Entity("k"));
    EXPECT_TRUE(Inventory().ItemWithName("key_metal"));
    EXPECT_FALSE(Inventory().ItemWithName("key_wood"));
}

TEST_F(ItemsTest, OnlyOneCrownIsWornAtATime) {
    Build({"Rfb."}, {{'f', "crown_fire"}, {'b', "crown_bomb"}});
    LevelEntity& rabbit = *Entity("R");
    Move("E");
    Tick(5);
    // A fire crown sets its wearer alight, but also makes the wearer immune and turns off the harm
    // of the effect.
    EXPECT_TRUE(BurnableComponentExtensions::IsBurning(&rabbit));
    EXPECT_TRUE(rabbit.burnableComponent->isImmune);
    EXPECT_FALSE(rabbit.burnableComponent->isHurtByEffect);

    Move("E");
    Tick(5);
    // The second crown replaces the first, so the inventory holds one item and the three burning
    // flags return to their normal values.
    EXPECT_EQ(Inventory().Items().size(), 1u);
    EXPECT_TRUE(ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Bomb));
    EXPECT_FALSE(BurnableComponentExtensions::IsBurning(&rabbit));
    EXPECT_FALSE(rabbit.burnableComponent->isImmune);
    EXPECT_TRUE(rabbit.burnableComponent->isHurtByEffect);
    EXPECT_TRUE(rabbit.explosionComponent->explodesOnDestroy);

    Inventory().RemoveCrown();
    EXPECT_TRUE(ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::None));
    EXPECT_FALSE(rabbit.explosionComponent->explodesOnDestroy);
}

TEST_F(ItemsTest, APoisonCrownDoesNotPlayThePoisonSound) {
    Build({"Rcp."}, {{'c', "crown_poison"}, {'p', "element_pit_poison"}});
    // Declared before the subscription that captures it by reference, so the counter outlives the
    // callback.
    int stings = 0;
    const Subscription cues = game.Environment().onCue.Add(
        [&stings](const Cue& cue) { stings += cue.kind == Cue::Kind::Sound && cue.name == "poison_start" ? 1 : 0; });
    Move("E");
    Tick(5);
    EXPECT_TRUE(Entity("R")->poisonableComponent->isAffected);
    EXPECT_EQ(stings, 0);
    // Without the crown, the same poison effect comes from the pit and must be heard once. This
    // shows that the counter works, and that the zero above is due to the crown.
    Inventory().RemoveCrown();
    Move("E");
    Tick(5);
    EXPECT_EQ(stings, 1);
}

TEST_F(ItemsTest, EnemiesStayEnemiesWhateverCrownTheRabbitWears) {
    Build({"Rcn...g"}, {{'c', "crown_charm"}, {'n', "crown_normal"}, {'g', "goat"}});
    // The checks come before each move, so they cover no crown on tile 0, the charm crown on tile
    // 1 and the normal crown on tile 2.
    for (int steps = 0; steps < 3; ++steps) {
        Tick(5);
        EXPECT_TRUE(Entity("g")->charmableComponent->IsEnemy(Entity("R"))) << steps;
        Move("E");
    }
}

TEST_F(ItemsTest, ACrownDoesNotAffectTheNextRound) {
    Build({"Rf."}, {{'f', "crown_fire"}});
    Move("E");
    Tick(5);
    // The reset creates the entities again, so the crown lies in the level once more. The rabbit
    // must be looked up anew from here on.
    game.Manager().ResetEnvironment({.randomSeed = 1});
    Tick(20);
    EXPECT_TRUE(Inventory().Items().empty());
    EXPECT_FALSE(Entity("R")->burnableComponent->isImmune);
    EXPECT_FALSE(BurnableComponentExtensions::IsBurning(Entity("R")));
    EXPECT_TRUE(Entity("f"));
}

TEST_F(ItemsTest, ALandPotionSavesTheRabbitFromTheWater) {
    Build({"Rp  "}, {{'p', "potion_land"}});
    // The second step leads onto a tile without ground, where the potion is used up and leaves
    // ground under the rabbit.
    Move("EE");
    Tick(40);
    // Stops here if the rabbit is gone, because CellOf dereferences the entity without a check.
    ASSERT_TRUE(Entity("R"));
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
    EXPECT_FALSE(Inventory().ItemWithName("potion_land"));
    EXPECT_TRUE(game.Environment().EntityWithName("ground_potion"));
}

TEST_F(ItemsTest, TheGemOpensTheExit) {
    Build({"Rg.E"}, {{'g', "gem_portal"}});
    EXPECT_FALSE(Entity("E")->portalComponent->IsOpen());
    Move("E");
    EXPECT_TRUE(Entity("E")->portalComponent->IsOpen());
    Move("EE");
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(ItemsTest, AContainerReleasesItsContentsWhenItIsDestroyed) {
    Build({"R.c."}, {{'c', "crate_wood"}}, [this](LevelDefinition&) { Contain("c", "gold", "gold1"); });
    Tick(20);
    LevelEntity& crate = *Entity("c");
    // The contents are known by name while they are still inside, but have no entity in the level
    // yet.
    EXPECT_EQ(crate.containerComponent->SeenContents(), "gold");
    EXPECT_FALSE(Entity("gold1"));

    crate.destroyComponent->DestroyByEntity(*Entity("R"));
    // The contents appear during the call itself, before the next tick. The crate may take some
    // ticks longer to disappear.
    ASSERT_TRUE(Entity("gold1"));
    EXPECT_EQ(CellOf("gold1"), Coordinate(2, 0));
    Tick(40);
    EXPECT_FALSE(Entity("c"));
    EXPECT_TRUE(Entity("gold1"));
}

TEST_F(ItemsTest, CrushingACrateCrushesItsContents) {
    Build({"R.c."}, {{'c', "crate_wood"}}, [this](LevelDefinition&) { Contain("c", "goat", "goat1"); });
    Tick(20);
    // Must be set before the crate is destroyed, because the contents are released, and here
    // crushed, within that call.
    Entity("c")->destroyComponent->wasCrushed = true;
    Entity("c")->destroyComponent->DestroyByEntity(*Entity("R"));
    EXPECT_TRUE(DestroyComponentExtensions::IsDestroyed(Entity("goat1")));
}

TEST_F(ItemsTest, TargetsStopCountingWhenTheQuestIsComplete) {
    Build({"...t", "Rttt"}, {{'t', "tree"}});
    const auto quest = std::make_shared<QuestProgress>(QuestProgress{.completedAmount = 0, .requiredAmount = 2});
    std::vector<CollideQuestComponent*> targets;
    for (const LevelEntity* tree : game.Environment().EntitiesWithName("tree")) {
        targets.push_back(tree->Owner().GetComponent<CollideQuestComponent>());
        targets.back()->Configure(quest);
    }
    // Both moves bump into the tree at (1, 0), which counts once.
    Move("EE");
    EXPECT_EQ(quest->completedAmount, 1);
    // Goes around along the upper row and bumps into the tree at (3, 1), which completes the
    // quest. The two trees that were never touched must then stop counting too.
    Move("NEEE");
    EXPECT_EQ(quest->completedAmount, 2);
    for (const CollideQuestComponent* target : targets)
        EXPECT_FALSE(target->Counts());
}

TEST_F(ItemsTest, IceCountsForAQuestWhenTheRabbitSlidesOverIt) {
    Build({"R.ii.."}, {{'i', "ground_ice"}});
    // The required amount of 9 is out of reach, so the amount cannot stop at 2 because the quest
    // is complete.
    const auto quest = std::make_shared<QuestProgress>(QuestProgress{.completedAmount = 0, .requiredAmount = 9});
    for (const LevelEntity* ice : game.Environment().EntitiesWithName("ground_ice"))
        ice->Owner().GetComponent<SlideIceQuestComponent>()->Configure(quest);
    Move("E");
    EXPECT_EQ(quest->completedAmount, 0);
    // One move slides over both ice tiles, from tile 1 to tile 4. The way back crosses the same
    // tiles and adds nothing.
    Move("E");
    EXPECT_EQ(quest->completedAmount, 2);
    Move("W");
    EXPECT_EQ(quest->completedAmount, 2);
}

TEST_F(ItemsTest, TheRoundIsWonByTouchingTheGoal) {
    Build({"R..."});
    const auto goal = std::make_shared<TileObject>("end_goal", "goal");
    goal->startCoordinate = {2, 0};
    // The goal joins a level that is already built, and gets 20 ticks to settle before the rabbit
    // sets off.
    ASSERT_TRUE(game.Environment().AddLevelEntity(goal));
    Tick(20);
    Move("E");
    EXPECT_EQ(Result(), EndResult::None);
    Move("E");
    EXPECT_EQ(Result(), EndResult::Win);
}

} // namespace
} // namespace warren
