/*
 * Checks single moves of the rabbit and other entities tick by tick: steps, recoils, slides over
 * ice and passages through holes. A test puts a move into the queue of an entity, and the next
 * tick starts it, which may rush or cancel the move that is under way. The expected positions
 * depend on this order, so the number of ticks between two calls matters. Cell centers lie at
 * halves, so cell 1 is at 1.5. An ordinary step of the rabbit covers one tile in 8 time-scaled
 * ticks, which are 4 game ticks.
 */
#include "core/VectorExtensions.h"
#include "simulation/LevelFixture.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/EnemyMovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

using namespace MovementComponentExtensions;
using Type = MoveOperation::Type;

struct MovementTest : LevelFixture {
    // Starts the level, so that the rabbit can move and can be hurt.
    void BuildAndSpawn(const std::vector<std::string>& rows, const Legend& legend = {},
                       const std::function<void(LevelDefinition&)>& prepare = {}) {
        Build(rows, legend, prepare);
        Tick(LevelEnvironment::SpawnCompleteTick);
        Rabbit().SetVulnerable(true);
    }

    LevelEntity& Rabbit() { return *Entity("R"); }
    MovementComponent& Feet() { return *Rabbit().movementComponent; }
    // Queues a step in the rabbit's own name, which decides whether it may replace a step that is
    // already waiting. The result is null if the step is refused.
    MoveOperation* Queue(Direction direction) { return QueueMoveByEntity(Rabbit(), direction, &Rabbit()); }
    // Writes straight into the queue, replacing whatever waits there. Unlike QueueRecoilByEntity,
    // it takes a direction and names no entity that causes the recoil.
    void QueueRecoil(Direction direction) {
        Feet().queuedMoveOperation =
            game.Environment().moveOperationFactory->MoveOperationForRecoilInDirection(Rabbit(), direction, nullptr);
    }
    float X() { return Rabbit().WorldCenter().x; }
};

TEST_F(MovementTest, AStepTakesFourTicks) {
    BuildAndSpawn({"R.."});
    std::vector<float> places;
    Queue(Direction::East);
    for (int i = 0; i < 5; ++i) {
        Tick();
        places.push_back(X());
    }
    // The step from 0.5 to 1.5 covers a quarter of a tile per tick. The fifth value shows that the
    // rabbit then stays put.
    EXPECT_EQ(places, (std::vector<float>{0.75f, 1, 1.25f, 1.5f, 1.5f}));
    EXPECT_FALSE(Rabbit().isMoving);
    EXPECT_EQ(CurrentLandingEntity(&Rabbit()), Entity("ground[1, 0]"));
    EXPECT_EQ(GroundedComponentExtensions::GroundEntityToCenterTo(&Rabbit(), false), Entity("ground[1, 0]"));
}

TEST_F(MovementTest, ARabbitThatIsThrownRepeatedlyCanRestAndLeave) {
    BuildAndSpawn({"#R."});
    const auto throwHim = [this] {
        QueueRecoilByEntity(Rabbit(), *Entity("#"));
        Tick();
    };
    // A new throw comes on each tick, before the last one has had time to play out.
    for (int i = 0; i < 20; ++i)
        throwHim();
    EXPECT_FALSE(Rabbit().isMoving);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));

    // A step that is queued just before yet another throw must still get the rabbit away.
    Queue(Direction::East);
    throwHim();
    Tick(4);
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
}

TEST_F(MovementTest, ARabbitThatIsThrownOntoAStuckCrateTurnsBack) {
    BuildAndSpawn({"Rcw"}, {{'c', "crate_stone"}, {'w', "spiderweb"}});
    Move("E");
    Tick();
    // The push has moved the crate into the web on tile 2, where it can no longer give way.
    ASSERT_TRUE(Entity("c")->groundedComponent->isStuck);
    Queue(Direction::West);
    Tick();
    // The rabbit has begun to walk west when it is thrown back towards the crate.
    QueueRecoil(Direction::East);
    Tick(20);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(2, 0));
}

TEST_F(MovementTest, EntitiesThatPushEachOtherAreRushedTogether) {
    BuildAndSpawn({"R....", " s..t"}, {{'s', "snowman"}, {'t', "snowman"}});
    LevelEntity& s = *Entity("s");
    LevelEntity& t = *Entity("t");
    QueueMoveByEntity(s, Direction::East, &s);
    QueueMoveByEntity(t, Direction::West, &t);
    Tick();
    // The two are still apart, so the mutual push is set by hand. It forms a circle, and rushing
    // one must finish both moves without going round forever.
    s.pushComponent->entitiesBeingPushed = {&t};
    t.pushComponent->entitiesBeingPushed = {&s};
    s.movementComponent->RushCurrentOperation();
    EXPECT_FALSE(s.isMoving);
    EXPECT_FALSE(t.isMoving);
}

TEST_F(MovementTest, SlowTimeSlowsOnlyEnemies) {
    BuildAndSpawn({"R.g.", "c..."}, {{'g', "goat"}, {'c', "crate_wood"}});
    // Half the usual 2 time-scaled ticks per tick. The goat advances by 1, while the rabbit and
    // the crate still advance by 2.
    game.Environment().SetSyncedDeltaTicks(1);
    Queue(Direction::East);
    QueueMoveByEntity(*Entity("g"), Direction::East, Entity("g"));
    QueueMoveByEntity(*Entity("c"), Direction::East, &Rabbit());
    Tick();
    EXPECT_EQ(CurrentMoveOperation(&Rabbit())->positionEaser->elapsed, 2);
    EXPECT_EQ(CurrentMoveOperation(Entity("c"))->positionEaser->elapsed, 2);
    EXPECT_EQ(CurrentMoveOperation(Entity("g"))->positionEaser->elapsed, 1);
}

TEST_F(MovementTest, AWaitingStepIsReplacedOnlyByTheEntityThatQueuedIt) {
    BuildAndSpawn({"...", ".R.", ".c."}, {{'c', "crate_wood"}});
    Queue(Direction::East);
    ASSERT_NE(Queue(Direction::North), nullptr);
    EXPECT_EQ(QueuedMoveOperation(&Rabbit())->tileDirection, Direction::North);

    // Empties the queue, so that the crate's step meets no waiting step of the rabbit.
    Feet().queuedMoveOperation = nullptr;
    QueueMoveByEntity(Rabbit(), Direction::West, Entity("c"));
    // The waiting step belongs to the crate, so the rabbit's own step is refused and the queue
    // stays as it is.
    EXPECT_EQ(Queue(Direction::East), nullptr);
    EXPECT_EQ(QueuedMoveOperation(&Rabbit())->tileDirection, Direction::West);

    // A recoil replaces any waiting step.
    ASSERT_NE(QueueRecoilByEntity(Rabbit(), *Entity("c")), nullptr);
    EXPECT_EQ(QueuedMoveOperation(&Rabbit())->type, Type::Recoil);
}

TEST_F(MovementTest, AQuickSecondMoveRushesTheFirst) {
    BuildAndSpawn({"R..."});
    int completed = 0;
    Feet().onMoveOperationDidComplete.AddForever([&completed](MoveOperation&) { ++completed; });
    Queue(Direction::East);
    // The rabbit is halfway, at 1.0, when the second step is queued.
    Tick(2);
    Queue(Direction::East);
    Tick();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(X(), 1.5f); // the new step has started, and moves the rabbit from the next tick on
    Tick(4);
    EXPECT_EQ(X(), 2.5f);
}

TEST_F(MovementTest, AMoveToAnOccupiedTileIsNotRushed) {
    BuildAndSpawn({"R.#"});
    Queue(Direction::East);
    Tick(3);
    // Nothing is waiting yet, and the step under way may be rushed.
    EXPECT_TRUE(Feet().ShouldRushCurrentMoveOperation());
    Tick(2);
    Queue(Direction::East); // this step would lead into the wall
    Tick();
    EXPECT_FALSE(Feet().ShouldRushCurrentMoveOperation());
}

TEST_F(MovementTest, ARecoilCancelsAStepAndStartsWhereTheEntityIs) {
    BuildAndSpawn({"R.."});
    int cancelled = 0;
    Feet().onMoveOperationDidCancel.AddForever([&cancelled](MoveOperation&) { ++cancelled; });
    Queue(Direction::East);
    Tick(2);
    QueueRecoil(Direction::None);
    Tick();
    EXPECT_EQ(cancelled, 1);
    // The recoil starts at 1, where two ticks have brought the rabbit, and not at the center of a
    // cell. Without a direction, it leads back to 0.5.
    EXPECT_EQ(CurrentMoveOperation(&Rabbit())->positionEaser->start.x, 1);
    Tick(10);
    EXPECT_EQ(X(), 0.5f);
}

TEST_F(MovementTest, ASlideOverIceCannotBeRushed) {
    BuildAndSpawn({"R...."});
    for (const char* id : {"ground[1, 0]", "ground[2, 0]"})
        Entity(id)->groundComponent->isSlippery = true;
    Queue(Direction::East);
    Tick(4);
    EXPECT_TRUE(IsSlipping(&Rabbit()));
    EXPECT_EQ(X(), 1.5f);
    // A slide takes 12 time-scaled ticks per tile, so 6 game ticks instead of the 4 of a step.
    EXPECT_EQ(CurrentMoveOperation(&Rabbit())->timeScaledTickDuration, 12);
    Queue(Direction::West);
    // Two tiles of 6 ticks each, from 1.5 to 3.5. The waiting step to the west neither shortens
    // the slide nor turns it around.
    Tick(6 + 6);
    EXPECT_EQ(X(), 3.5f);
    EXPECT_FALSE(Rabbit().isMoving);
}

TEST_F(MovementTest, AStepContinuesThroughAPairOfHoles) {
    BuildAndSpawn({"Rh.h."}, {{'h', "hole"}}, [this](LevelDefinition& level) {
        // The holes must point at each other. The second `h` in the drawing gets the id `hA`.
        level.SetLinkedObjectIds(Object("h"), {"hA"});
        level.SetLinkedObjectIds(Object("hA"), {"h"});
    });
    MovementSystem& movementSystem = *game.Environment().movementSystem;
    Queue(Direction::East);
    Tick(2);
    // Both ends are locked as soon as the rabbit enters the first hole, and are released once it
    // is out.
    EXPECT_TRUE(movementSystem.IsHoleLockedBy(*Entity("h"), Rabbit()));
    EXPECT_TRUE(movementSystem.IsHoleLockedBy(*Entity("hA"), Rabbit()));
    Tick(30);
    // The step keeps its direction, so the rabbit comes out of the hole on tile 3 and lands on
    // tile 4.
    EXPECT_EQ(CellOf("R"), Coordinate(4, 0));
    EXPECT_FALSE(movementSystem.IsHoleLocked(*Entity("h")));
    EXPECT_FALSE(movementSystem.IsHoleLocked(*Entity("hA")));
}

TEST_F(MovementTest, AHoleWithoutAnotherEndSendsTheRabbitBack) {
    BuildAndSpawn({"Rh."}, {{'h', "hole"}});
    Queue(Direction::East);
    Tick(20);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 0));
    EXPECT_FALSE(Rabbit().isMoving);
}

TEST_F(MovementTest, TheStateHashIncludesTheProgressOfAStep) {
    BuildAndSpawn({"R.."});
    Queue(Direction::East);
    Tick(2);
    EXPECT_EQ(CurrentMoveOperation(&Rabbit())->StateHash(), 0x01810003);
    // Two ticks are 4 of the 8 time-scaled ticks of the step.
    EXPECT_EQ(CurrentMoveOperation(&Rabbit())->Description(), "[Move - East (4/8)]");
}

TEST_F(MovementTest, ReusedEntitiesHaveNoOldSteps) {
    BuildAndSpawn({"R.."});
    Queue(Direction::East);
    Tick(2);
    // Leaves one step under way and one waiting, so that both have to be cleared.
    Queue(Direction::East);
    LevelEntity& rabbit = Rabbit();
    game.Environment().RemoveEntity(rabbit);
    // The pool hands out the same object again, so the reference from before the removal still
    // refers to it. Its second life confirms this.
    game.Environment().entityPool->UnpoolEntity("rabbit", &game.Environment());
    ASSERT_EQ(rabbit.life, 2u);
    EXPECT_FALSE(rabbit.isMoving);
    EXPECT_EQ(rabbit.movementComponent->queuedMoveOperation, nullptr);
    EXPECT_EQ(rabbit.movementComponent->lastMoveOperation, nullptr);
    EXPECT_FALSE(rabbit.movementComponent->CurrentLanding());
    EXPECT_EQ(rabbit.movementComponent->FacingDirection(), rabbit.StartDirection());
}

TEST_F(MovementTest, EnemiesNeverWalkIntoTheWater) {
    BuildAndSpawn({"R....g"}, {{'g', "goat"}}, [this](LevelDefinition&) { Object("g")->speed = 3; });
    LevelEntity& goat = *Entity("g");
    EXPECT_EQ(goat.movementComponent->DurationInTimeScaledTicksForMoveType(Type::Move), 32);
    EXPECT_EQ(goat.movementComponent->DurationInTimeScaledTicksForMoveType(Type::Slip), 12);

    // The goat stands on the last tile, so this step leads off the ground.
    QueueMoveByEntity(goat, Direction::East, &goat);
    Tick();
    EXPECT_FALSE(goat.isMoving);
    // Shows that the step was taken from the queue and turned down, and is not just still waiting.
    EXPECT_EQ(goat.movementComponent->lastMoveOperation->tileDirection, Direction::East);
}

TEST_F(MovementTest, PositionsAreRoundedToFourDecimalsHalfToEven) {
    BuildAndSpawn({"R"});
    PositionTracker& tracker = *Rabbit().positionTracker;
    // Both numbers are exact in binary, so they are true ties: 1.03125 goes down to the even
    // 1.0312, and 1.09375 goes up to the even 1.0938.
    tracker.UpdatePosition({1.03125f, 1.09375f});
    EXPECT_EQ(Rabbit().WorldCenter(), (Vector2{1.0312f, 1.0938f}));

    Tick();
    tracker.UpdatePosition({1.0352f, 1.0938f});
    EXPECT_EQ(tracker.TranslationDirection(), Direction::None); // a movement of 0.004 tiles is ignored
    // This is 0.002 from the last update but 0.006 from where the tick began, so the updates
    // within a tick add up.
    tracker.UpdatePosition({1.0372f, 1.0938f});
    EXPECT_EQ(tracker.TranslationDirection(), Direction::East);
    EXPECT_TRUE(tracker.IsTranslatingTowards({3, 1.0938f}));
    EXPECT_FALSE(tracker.IsTranslatingTowards({1.0372f, 3}));
    // Now 0.1 from the start of the tick on both axes, which makes it a diagonal.
    tracker.UpdatePosition({1.1312f, 1.1938f});
    EXPECT_EQ(tracker.TranslationDirection8(), Direction8::NorthEast);
}

// -- Landings

TEST_F(MovementTest, AStepLandsOnGroundThatArrivesInTime) {
    // The ground in the north-east moves down to the rabbit's row.
    BuildAndSpawn({" .", "  ", "R "}, {}, [](LevelDefinition& level) {
        // The ground travels from (1, 2) down to (1, 0), the tile beside the rabbit.
        PositionalMovement movement(Coordinate(0, -2));
        movement.speed = 3;
        level.TileObjectWithId("ground[1, 2]", false)->positionalMovement = movement;
    });
    const LevelEntity& ground = *Entity("ground[1, 2]");
    const MoveLandingProjector& projector = *game.Environment().moveLandingProjector;
    const Vector2 target = {1.5f, 0.5f};

    int patience = 100;
    // Waits until the ground has covered half a tile, from 2.5 to 2. The limit ends the loop if it
    // never moves.
    while (ground.WorldCenter().y > 2 && patience-- > 0)
        Tick();
    // The last argument is the time until the landing, in time-scaled ticks. After 8 the ground is
    // still too far away; after 48 it is within a quarter of a tile of the target.
    EXPECT_EQ(projector.MoveLandingForEntity(Rabbit(), target, 8).Ground(), nullptr);
    const MoveLanding landing = projector.MoveLandingForEntity(Rabbit(), target, 48);
    EXPECT_EQ(landing.Ground(), &ground);
    EXPECT_NEAR(landing.position.y, target.y, 0.25f);
}

} // namespace warren
