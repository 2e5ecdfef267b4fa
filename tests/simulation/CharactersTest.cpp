/*
 * Plays small levels in which skeletons, a goat and the rabbit walk, freeze, use potions or fall
 * asleep. Each level is drawn as rows of text, with a table for letters that need a particular
 * kind of entity and, if needed, a function that changes the definition before the level is built.
 * The tests then advance it by ticks or moves and look at cells and components of the entities.
 */
#include "LevelFixture.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/RabbitComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {
namespace {

struct CharactersTest : LevelFixture {
    // Gives Build a function that turns the entity "s" before the level starts, so the level needs
    // one with that letter.
    static constexpr auto Facing(Direction direction) {
        return [direction](LevelDefinition& definition) {
            definition.TileObjectWithId("s", false)->SetStartDirection(direction);
        };
    }

    // Returns the number of ticks until the entity is on another cell.
    int TicksUntilStep(std::string_view id) {
        const Coordinate from = CellOf(std::string(id));
        int ticks = 0;
        // Stops at 500 if the entity stays where it is, so a test fails rather than hangs. The
        // entity has to exist the whole time.
        while (CellOf(std::string(id)) == from && ++ticks < 500)
            Tick();
        return ticks;
    }
};

TEST_F(CharactersTest, ASkeletonTurnsAroundAtTheEdgeOfTheGround) {
    // The rabbit stands two rows away, out of the skeleton's path. From column 0 it walks to 1 and
    // 2, finds no ground beyond, and goes back over 1 to 0, where it turns again.
    Build({"s..", "   ", "R  "}, {{'s', "skeleton"}}, Facing(Direction::East));
    std::vector<int> columns;
    for (int i = 0; i < 5; ++i) {
        TicksUntilStep("s");
        columns.push_back(CellOf("s").x);
    }
    EXPECT_EQ(columns, (std::vector{1, 2, 1, 0, 1}));
}

TEST_F(CharactersTest, TheSpeedOfASkeletonDecidesItsPauses) {
    // Each step in speed shortens the pause by 16 ticks. No speed at all, or one out of range such
    // as 17, gives the same pause as 2.
    const std::pair<std::optional<int>, int> cases[] = {{1, 56}, {2, 40}, {3, 24}, {{}, 40}, {17, 40}};
    for (const auto& [speed, pauseInTicks] : cases) {
        Build({"s......", "R      "}, {{'s', "skeleton"}}, [&](LevelDefinition& definition) {
            Facing(Direction::East)(definition);
            definition.TileObjectWithId("s", false)->speed = speed;
        });
        // Lets the first move begin and end, so that the count below covers one whole pause
        // between two moves.
        while (!MovementComponentExtensions::CurrentMoveOperation(Entity("s")))
            Tick();
        while (MovementComponentExtensions::CurrentMoveOperation(Entity("s")))
            Tick();
        int ticks = 1;
        for (; !MovementComponentExtensions::CurrentMoveOperation(Entity("s")); ++ticks)
            Tick();
        // One tick of tolerance, since the end of one move and the start of the next are only seen
        // between ticks.
        EXPECT_NEAR(ticks, pauseInTicks, 1) << speed.value_or(0);
    }
}

TEST_F(CharactersTest, AFrozenSkeletonStandsStillUntilItThaws) {
    Build({"s..", "R  "}, {{'s', "skeleton"}}, Facing(Direction::East));
    Tick(20);
    Entity("s")->freezableComponent->AffectByEntity(*Entity("s"));
    Tick(200);
    // The lowest row has y 0, so the skeleton's row is 1. In 200 ticks it would have walked on
    // several times if it were not frozen.
    EXPECT_EQ(CellOf("s"), Coordinate(0, 1));
    Entity("s")->freezableComponent->Unaffect(*Entity("s"), false);
    Tick(60);
    EXPECT_EQ(CellOf("s"), Coordinate(1, 1));
}

TEST_F(CharactersTest, AnEnemyWithAnElementWearsTheCrownOfThatElement) {
    Build({"g", " ", "R"}, {{'g', "goat_charm"}});
    Tick(20);
    EXPECT_TRUE(ItemInventoryComponentExtensions::HasCrown(Entity("g"), ElementalType::Charm));
    EXPECT_FALSE(Entity("g")->charmableComponent->IsEnemy(Entity("R")));
}

TEST_F(CharactersTest, ACharmPotionIsUsedUpByTheFirstEnemy) {
    Build({"RpgF"}, {{'p', "potion_charm"}, {'g', "skeleton"}, {'F', "wall_metal"}});
    Tick(20);
    Move("E");
    ASSERT_TRUE(Entity("R")->itemInventoryComponent->ItemWithName("potion_charm"));
    // The collision is raised by hand, so the test doesn't depend on when the two would really
    // touch.
    Entity("g")->collisionComponent->onCollisionEnter.Raise(*Entity("R"));
    Tick();
    EXPECT_TRUE(Entity("g")->charmableComponent->isAffected);
    EXPECT_FALSE(Entity("R")->itemInventoryComponent->ItemWithName("potion_charm"));
}

TEST_F(CharactersTest, ALandPotionSavesTheRabbitWhenItWalksOffTheGround) {
    Build({"Rp E"}, {{'p', "potion_land"}});
    // The first step takes the potion, and the second leads onto the gap in column 2, where the
    // potion has to become ground.
    Move("EE");
    ASSERT_TRUE(Entity("R"));
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(Entity("R"), false);
    ASSERT_EQ(GroundComponentExtensions::GetGroundType(ground), GroundType::Potion);
    EXPECT_FALSE(Entity("R")->itemInventoryComponent->ItemWithName("potion_land"));

    // The potion is used up, but its ground must still carry the rabbit on to the exit.
    Tick(100);
    Move("E");
    Tick(2);
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(CharactersTest, ARabbitFallsAsleepWhenNothingMoves) {
    Build({"R.."});
    const RabbitComponent& rabbit = *Entity("R")->Owner().GetComponent<RabbitComponent>();
    // Both times are taken from the component, so the test follows if they change. After the first
    // stretch the rabbit is only bored; it takes the second one to fall asleep, and a single step
    // ends both.
    Tick(20 + 31 * rabbit.longIdleSeconds);
    EXPECT_TRUE(rabbit.IsBored());
    EXPECT_FALSE(rabbit.IsAsleep());
    Tick(32 * rabbit.afkSeconds);
    EXPECT_TRUE(rabbit.IsAsleep());
    Move("E");
    EXPECT_FALSE(rabbit.IsBored());
    EXPECT_FALSE(rabbit.IsAsleep());
}

} // namespace
} // namespace warren
