/*
 * Builds small levels from text, moves the rabbit or other entities in them, and then looks at the
 * ground. The relation is read from both sides: a ground lists the entities on it, and an entity
 * names the ground it stands on. Other tests follow ground that changes, such as a crate that
 * becomes a bridge, a web that holds its visitor, or tiles that break. A space in the drawing is a
 * cell without ground, and the last string is the row y = 0.
 */
#include "LevelFixture.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/Sand.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {
namespace {

struct GroundTest : LevelFixture {
    // Finds ground by the cell in which it started. The cell must have had ground in the drawing,
    // since the result is used without a check.
    const GroundComponent& GroundAt(Coordinate cell) {
        return *game.Environment().GroundEntityAtStartCoordinate(cell)->groundComponent;
    }
    const LevelEntity* GroundUnder(std::string_view id) {
        return GroundedComponentExtensions::GroundEntityToCenterTo(Entity(id), false);
    }
};

TEST_F(GroundTest, ListsTheEntitiesOnIt) {
    Build({"R.c"}, {{'c', "crate_stone"}});
    // Asks about a kind of obstacle, so the answer is yes even though a crate already stands
    // there.
    EXPECT_TRUE(GroundAt({2, 0}).IsGroundForObstacle(ObstacleType::Crate));

    Move("E");
    EXPECT_TRUE(GroundAt({0, 0}).GroundedEntities().empty());
    EXPECT_EQ(GroundAt({1, 0}).GroundedEntities(), std::vector{Entity("R")});
    EXPECT_EQ(GroundUnder("R"), GroundAt({1, 0}).entity);
}

TEST_F(GroundTest, HoldsEntitiesThatAreRepositionedOntoIt) {
    Build({"R.#"});
    EXPECT_TRUE(GroundAt({2, 0}).HasStaticGroundedEntity());
    // Both entities end up in the same cell, as repositioning puts them there directly instead of
    // walking. The wall's static mark must move along with it from {2, 0} to {1, 0}.
    for (const char* id : {"R", "#"}) {
        Entity(id)->Reposition({1, 0});
        EXPECT_EQ(CellOf(id), Coordinate(1, 0));
        EXPECT_EQ(GroundUnder(id), GroundAt({1, 0}).entity);
    }
    EXPECT_FALSE(GroundAt({2, 0}).HasStaticGroundedEntity());
    EXPECT_TRUE(GroundAt({1, 0}).HasStaticGroundedEntity());
}

TEST_F(GroundTest, WalkingOffTheGroundLosesTheRound) {
    Build({"R. ."});
    // The first step reaches {1, 0} and the second goes into the gap at {2, 0}. The ticks after it
    // leave time for the fall.
    Move("EE");
    Tick(60);
    EXPECT_EQ(Result(), EndResult::Lose);
    EXPECT_FALSE(Entity("R"));
}

TEST_F(GroundTest, ACrateInTheWaterBecomesABridge) {
    Build({"Rc .E"}, {{'c', "crate_wood"}});
    // Pushes the crate from {1, 0} into the gap at {2, 0}, where it turns into ground. The three
    // moves that follow take the rabbit onto it, to {3, 0} and into the exit.
    Move("E");
    Tick(10);
    ASSERT_TRUE(GroundComponentExtensions::IsGround(Entity("c")));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
    EXPECT_FALSE(Entity("c")->floatableComponent->IsDepressed());

    Move("E");
    EXPECT_EQ(GroundUnder("R"), Entity("c"));
    EXPECT_TRUE(Entity("c")->floatableComponent->IsDepressed());

    Move("E");
    Tick(3);
    EXPECT_FALSE(Entity("c")->floatableComponent->IsDepressed());
    Move("E");
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(GroundTest, ABridgeRisesWhenTheRabbitOnItIsDestroyed) {
    for (const bool isInTheAir : {false, true}) {
        Build({"Rc ."}, {{'c', "crate_wood"}});
        Move("E");
        Tick(10);
        game.Move(Direction::East);
        // The crate sinks before the rabbit has landed on it, so stopping here catches the rabbit
        // in the air. Ten more ticks let it land.
        while (!Entity("c")->floatableComponent->IsDepressed())
            Tick();
        if (!isInTheAir)
            Tick(10);
        ASSERT_EQ(GroundUnder("R") == Entity("c"), !isInTheAir);
        Entity("R")->destroyComponent->DestroyByEntity(*Entity("ground[3, 0]"));
        Tick(60);
        ASSERT_FALSE(Entity("R"));
        // The rabbit never steps off the crate, so its destruction has to release the weight in
        // both cases.
        EXPECT_FALSE(Entity("c")->floatableComponent->IsDepressed()) << isInTheAir;
    }
}

TEST_F(GroundTest, AFloatingObjectIgnoresAStepQueuedBefore) {
    Build({"Rc ."}, {{'c', "crate_wood"}});
    while (!game.Move(Direction::East))
        Tick();
    Tick(3);
    // The crate is still on its way into the water and accepts another step. That step must be
    // dropped once it floats, or the bridge would move away.
    ASSERT_TRUE(MovementComponentExtensions::QueueMoveByEntity(*Entity("c"), Direction::North, Entity("R")));
    Tick(20);
    EXPECT_TRUE(GroundComponentExtensions::IsGround(Entity("c")));
    EXPECT_FALSE(Entity("c")->isMoving);
}

TEST_F(GroundTest, CratesDoNotFloatOnLava) {
    // The same push as in ACrateInTheWaterBecomesABridge, but in this theme the crate is
    // destroyed. The theme is set before Build makes the level.
    theme = Theme::Hell;
    Build({"Rc ."}, {{'c', "crate_wood"}});
    Move("E");
    Tick(60);
    EXPECT_FALSE(Entity("c"));
}

TEST_F(GroundTest, BreaksUnderTheRabbit) {
    Build({"Rb."}, {{'b', "ground_breakable"}});
    Move("E");
    Tick(80);
    EXPECT_EQ(Result(), EndResult::Lose);
    EXPECT_FALSE(Entity("b"));
}

TEST_F(GroundTest, AWebHoldsACharacterForOneStruggle) {
    Build({"Rw.."}, {{'w', "spiderweb"}});
    Move("E");
    ASSERT_TRUE(Entity("R")->groundedComponent->isStuck);

    // This move is spent on the struggle, so the rabbit stays in its cell. It is still stuck 20
    // ticks later and free after 5 more, and only the third move leaves.
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    Tick(20);
    EXPECT_TRUE(Entity("R")->groundedComponent->isStuck);
    Tick(5);
    EXPECT_FALSE(Entity("R")->groundedComponent->isStuck);
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
}

TEST_F(GroundTest, ARabbitCanLeaveAWebThatAlsoHoldsACrate) {
    Build({"Rw.", "..c"}, {{'w', "spiderweb"}, {'c', "crate_wood"}});
    Move("E");
    LevelEntity* ground = game.Environment().GroundEntityAtPosition(Entity("w")->WorldCenter());
    // Puts the crate onto the web's ground directly, so that the web holds two entities at once.
    Entity("c")->movementComponent->SetCurrentLanding({ground->WorldCenter(), ground});
    Tick(2);
    // Repeats the request because the first ones only start the struggle. The limit of 60 ticks
    // makes a rabbit that stays stuck fail the test instead of hanging it.
    for (int i = 0; i < 60 && CellOf("R") == CellOf("w"); ++i) {
        game.Move(Direction::South);
        Tick();
    }
    EXPECT_NE(CellOf("R"), CellOf("w"));
}

TEST_F(GroundTest, AStruggleEndsWhenTheWebIsRemoved) {
    Build({"Rw.."}, {{'w', "spiderweb"}});
    // The first move enters the web and the second begins to struggle, so the web disappears in
    // the middle of the attempt.
    Move("EE");
    ASSERT_TRUE(Entity("R")->groundedComponent->IsAttemptingToUnstick());
    game.Environment().RemoveEntity(*Entity("w"));
    Tick(25);
    EXPECT_FALSE(Entity("R")->groundedComponent->IsAttemptingToUnstick());
}

TEST_F(GroundTest, IsSlipperyWhileASheetOfIceLiesOnIt) {
    Build({"Rii.."}, {{'i', "ground_ice"}});
    // One step slides over the ice at {1, 0} and {2, 0} and ends on the first cell without ice.
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(3, 0));

    game.Environment().RemoveEntity(*Entity("i"));
    EXPECT_FALSE(GroundAt({1, 0}).isSlippery);
    EXPECT_TRUE(GroundAt({2, 0}).isSlippery);
}

TEST_F(GroundTest, HasSandAroundItself) {
    Build({"   ", " . ", "   "});
    for (int y = -1; y <= 3; ++y) {
        for (int x = -1; x <= 3; ++x) {
            // Sand covers the cell of the only ground, {1, 1}, and its eight neighbours, diagonal
            // ones included. The loops also visit the ring outside, where there must be none.
            const bool isNear = x >= 0 && x <= 2 && y >= 0 && y <= 2;
            EXPECT_EQ(Sand::IsAtCoordinate(game.Environment(), {x, y}), isNear) << x << ", " << y;
        }
    }
}

} // namespace
} // namespace warren
