/*
 * Sends entities through cells that do more than carry them: linked holes, exits, portal walls,
 * locks and shields. Each test draws a level as text, with a legend that maps letters to objects.
 * Where a drawing can't say enough, a callback edits the definition before the round starts, for
 * example to link holes or turn an entity. Moves and single ticks then drive the round, and the
 * tests check where entities end up, which cues were sent and how the round ended. The last string
 * of a drawing is the row y = 0.
 */
#include "LevelFixture.h"
#include "simulation/MovementSystem.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {
namespace {

struct HolesAndPortalsTest : LevelFixture {
    // Links the two holes of a drawing in both directions, so that each leads to the other. The
    // second tile with the letter h has the id hA.
    static void LinkHoles(LevelDefinition& definition) {
        definition.SetLinkedObjectIds(definition.TileObjectWithId("h", false), {"hA"});
        definition.SetLinkedObjectIds(definition.TileObjectWithId("hA", false), {"h"});
    }
};

TEST_F(HolesAndPortalsTest, AHoleLeadsToTheHoleItIsLinkedTo) {
    Build({"Rh  .", "  h.."}, {{'h', "hole"}}, [](LevelDefinition& d) { LinkHoles(d); });
    // A hole is passed and not stood in. The rabbit enters at {1, 1}, appears at {2, 0} and leaves
    // it in the same direction, so one move ends at {3, 0}.
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(3, 0));
}

TEST_F(HolesAndPortalsTest, APairOfHolesCanBeUsedAgain) {
    Build({"Rh   ", " hc.."}, {{'h', "hole"}, {'c', "crate_wood"}}, [](LevelDefinition& d) { LinkHoles(d); });
    // Coming out at {1, 0}, the rabbit pushes the crate from {2, 0} to {3, 0}. The way back west
    // leads through the same pair to {0, 1}.
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
    EXPECT_EQ(CellOf("c"), Coordinate(3, 0));
    Move("W");
    EXPECT_EQ(CellOf("R"), Coordinate(0, 1));
}

TEST_F(HolesAndPortalsTest, ACancelledStepUnlocksTheHole) {
    Build({"Rh  .", "  h.."}, {{'h', "hole"}}, [](LevelDefinition& d) { LinkHoles(d); });
    const MovementSystem& movements = *game.Environment().movementSystem;
    // A hole is locked while an entity is on its way through. Moving tick by tick stops the test
    // in the middle of the step.
    while (!movements.IsHoleLocked(*Entity("h"))) {
        game.Move(Direction::East);
        Tick();
    }
    Entity("R")->movementComponent->CancelCurrentOperation();
    EXPECT_FALSE(movements.IsHoleLocked(*Entity("h")));
}

TEST_F(HolesAndPortalsTest, AnEntityThatDiesInAHoleUnlocksIt) {
    Build({"Rch  .", "   h.."}, {{'h', "hole"}, {'c', "crate_wood"}}, [](LevelDefinition& d) { LinkHoles(d); });
    const MovementSystem& movements = *game.Environment().movementSystem;
    while (!movements.IsHoleLocked(*Entity("h"))) {
        game.Move(Direction::East);
        Tick();
    }
    // The crate dies inside the hole and can't finish its step. If its lock stayed, the rabbit
    // behind it could not follow through to {4, 0}.
    Entity("c")->destroyComponent->DestroyByEntity(*Entity("R"));
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(4, 0));
}

TEST_F(HolesAndPortalsTest, RemovingTheOtherEndSendsTheRabbitBackOutOfTheHole) {
    Build({"Rh  .", "  h.."}, {{'h', "hole"}}, [](LevelDefinition& d) { LinkHoles(d); });
    std::vector<std::string> problems;
    game.Environment().movementSystem->onHoleDidFail.AddForever(
        [&problems](const std::string& problem) { problems.push_back(problem); });
    while (!game.Move(Direction::East))
        Tick();
    Tick(2);
    // The rabbit has already set out when one end disappears. The step must fail exactly once and
    // bring the rabbit back to its first cell.
    game.Environment().RemoveEntity(*Entity("h"));
    Tick(20);
    EXPECT_EQ(problems.size(), 1);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 1));
}

TEST_F(HolesAndPortalsTest, ALongChainOfHolesCanBePassed) {
    constexpr int Holes = 30;
    Build({"R" + std::string(Holes, 'h') + "."}, {{'h', "hole"}}, [](LevelDefinition& definition) {
        std::vector<TileObjectPtr> holes(Holes);
        for (const auto& [object, container] : definition.TileObjects(false)) {
            // The holes fill x = 1 to 30, so the column gives the index.
            if (object->name == "hole")
                holes[static_cast<size_t>(object->startCoordinate.x) - 1] = object;
        }
        // Flipping the lowest bit pairs neighbours: 0 with 1, 2 with 3, up to 28 with 29. The
        // rabbit enters at x = 1, leaves at x = 2 into the hole at x = 3, and so on. The number of
        // holes must be even, or the last partner would lie outside the vector.
        for (size_t i = 0; i < Holes; ++i)
            definition.SetLinkedObjectIds(holes[i], {holes[i ^ 1]->id});
    });
    Move("E");
    EXPECT_EQ(CellOf("R"), Coordinate(Holes + 1, 0));
}

TEST_F(HolesAndPortalsTest, AnEndlessLoopOfHolesAndIceStops) {
    Build({"Rhih."}, {{'h', "hole"}, {'i', "ground_ice"}}, [](LevelDefinition& d) { LinkHoles(d); });
    // From the ice at {2, 0}, the way east enters the hole at {3, 0}, comes out at {1, 0} and
    // slides over the same ice again. Without a limit, this one move would never end.
    Entity("R")->Reposition({2, 0});
    Move("E");
    EXPECT_TRUE(game.IsPlayerAtRest());
    EXPECT_EQ(CellOf("R"), Coordinate(2, 0));
}

TEST_F(HolesAndPortalsTest, ThePlayersOwnMovesThroughHolesAreNeverStopped) {
    Build({"Rih  ", " hi.."}, {{'h', "hole"}, {'i', "ground_ice"}}, [](LevelDefinition& d) { LinkHoles(d); });
    // Each way passes both ice and holes, as in the endless loop above, but ends on plain ground.
    // Twenty such moves in a row show that the limit doesn't add up over separate moves.
    for (int i = 0; i < 10; ++i) {
        Move("E");
        ASSERT_EQ(CellOf("R"), Coordinate(3, 0)) << i;
        Move("W");
        ASSERT_EQ(CellOf("R"), Coordinate(0, 1)) << i;
    }
}

TEST_F(HolesAndPortalsTest, ACrateTrappedInHolesLeavesWhenTheWayIsFree) {
    Build({"Rch ", "  h#"}, {{'h', "hole"}, {'c', "crate_wood"}}, [](LevelDefinition& d) { LinkHoles(d); });
    // Lets the spawning finish before the crate gets its step.
    Tick(LevelEnvironment::SpawnCompleteTick);
    MovementComponentExtensions::QueueMoveByEntity(*Entity("c"), Direction::East, Entity("c"));
    Tick(5);
    // Closes the way back. The wall at {3, 0} already blocks one end, and now the crate can't
    // leave at the other end either.
    game.Environment().AddLevelEntity("wall_metal", {1, 1});
    int restingTicks = 0;
    for (int i = 0; i < 400; ++i) {
        Tick();
        restingTicks += Entity("c")->isMoving ? 0 : 1;
    }
    // The trapped crate may try again from time to time, but must rest for more than half of the
    // 400 ticks.
    EXPECT_GT(restingTicks, 200);
    // With this wall gone, the crate has to find its way out without a new push.
    game.Environment().RemoveEntity(*Entity("#"));
    Tick(120);
    EXPECT_EQ(CellOf("c"), Coordinate(3, 0));
}

TEST_F(HolesAndPortalsTest, AnExitRemovesCratesButOnlyThePlayerWins) {
    Build({"R.cE"}, {{'c', "crate_wood"}});
    std::vector<std::string> shown;
    const Subscription cues = game.Environment().onCue.Add([&shown](const Cue& cue) {
        if (cue.kind == Cue::Kind::Particles && cue.name.starts_with("Portal"))
            shown.emplace_back(cue.name);
    });
    // The second step pushes the crate into the exit at {3, 0}. It disappears with the ordinary
    // particles, and the round goes on.
    Move("EE");
    Tick(2);
    EXPECT_FALSE(Entity("c"));
    EXPECT_EQ(Result(), EndResult::None);

    Move("E");
    Tick(2);
    EXPECT_FALSE(Entity("R"));
    EXPECT_EQ(Result(), EndResult::Win);
    EXPECT_EQ(shown, std::vector<std::string>({"PortalEnterParticles", "PortalWinParticles"}));
}

TEST_F(HolesAndPortalsTest, AnExitIsClosedUntilItsGemIsPickedUp) {
    Build({"gRE."}, {{'g', "gem_portal"}});
    int refusals = 0;
    const Subscription cues =
        game.Environment().onCue.Add([&refusals](const Cue& cue) { refusals += cue.name == "portal_closed" ? 1 : 0; });
    // A closed exit can still be stepped on. The rabbit stands on it at {2, 0}, and the cue tells
    // that it didn't open.
    Move("E");
    EXPECT_EQ(Result(), EndResult::None);
    EXPECT_EQ(refusals, 1) << "the player must hear that the exit is closed";
    // Goes to the gem at {0, 0} and back. The second visit wins without another refusal.
    Move("WWEE");
    EXPECT_EQ(refusals, 1);
    Tick(2);
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(HolesAndPortalsTest, AnExitThatOpensUnderTheRabbitWinsTheRound) {
    Build({"RE..", "s.g."}, {{'s', "skeleton"}, {'g', "gem_portal"}},
          [this](LevelDefinition&) { Object("s")->SetStartDirection(Direction::East); });
    // The skeleton walks east along the lower row and takes the gem while the rabbit waits on the
    // exit. The exit must notice the rabbit although it doesn't move again.
    Entity("s")->characterComponent->canPickUpItems = true;
    Move("E");
    Tick(10);
    EXPECT_EQ(Result(), EndResult::None);
    Tick(200);
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(HolesAndPortalsTest, APortalWallCanBeEnteredFromTheSouthWhileItIsOn) {
    Build({"p", ".", "R"}, {{'p', "portal_wall_community"}});
    int entered = 0;
    auto& portal = *static_cast<PortalWallComponent*>(Entity("p")->portalComponent);
    portal.onEntityEntered.AddForever([&entered](LevelEntity&) { ++entered; });
    Tick(20);

    // Opening and closing are requests that the next tick carries out, so a Tick has to come
    // before each check.
    portal.ClosePortal();
    Tick();
    EXPECT_FALSE(portal.IsOpen());
    // The first step reaches {0, 1}, and the closed portal stops the second.
    Move("NN");
    EXPECT_EQ(CellOf("R"), Coordinate(0, 1));

    portal.OpenPortal();
    portal.OpenPortal(); // a second request in the same tick cancels the first
    Tick();
    EXPECT_FALSE(portal.IsOpen());
    portal.OpenPortal();
    Tick();
    Move("N");
    EXPECT_EQ(CellOf("R"), Coordinate(0, 2));
    EXPECT_EQ(entered, 1);

    // Sends the rabbit back out to the cell from which it entered.
    PortalComponent::RejectPlayerFromPortal(game.Environment());
    Tick(10);
    EXPECT_EQ(CellOf("R"), Coordinate(0, 1));
}

TEST_F(HolesAndPortalsTest, OpeningALockUsesUpTheKey) {
    Build({"k.Rl."}, {{'k', "key_metal"}, {'l', "lock_metal"}});
    // Without a key the lock must hold, even after the 40 ticks in which it would open.
    Move("E");
    Tick(40);
    ASSERT_TRUE(Entity("l"));

    Move("WW");
    ASSERT_TRUE(Entity("R")->itemInventoryComponent->ItemWithName("key_metal"));
    // Two steps lead back to {2, 0}, and the third runs into the lock at {3, 0}. The key is used
    // up at once, while the lock takes some more ticks to disappear.
    Move("EEE");
    EXPECT_FALSE(Entity("R")->itemInventoryComponent->ItemWithName("key_metal"));
    Tick(40);
    EXPECT_FALSE(Entity("l"));
}

TEST_F(HolesAndPortalsTest, AShieldProtectsTheRabbitWhileItIsOn) {
    Build({"Rs."}, {{'s', "wall_shield"}});
    EXPECT_FALSE(ShieldComponentExtensions::IsShielded(Entity("R")));
    Move("E");
    EXPECT_EQ(ShieldComponentExtensions::GetCurrentShield(Entity("R")), Entity("s"));

    // Switches the shield off while the rabbit stands in it. The change comes with the next tick,
    // and the shield must not become solid around the rabbit.
    game.Environment().toggleSystem->QueueToggle(*Entity("s"), *Entity("R"));
    Tick();
    EXPECT_FALSE(ShieldComponentExtensions::IsShielded(Entity("R")));
    EXPECT_FALSE(Entity("s")->collisionComponent->isSolid);
}

TEST_F(HolesAndPortalsTest, AShieldIsHeardOnceWhenEnteredAndOnceWhenLeft) {
    Build({"R....", "g.s.#"}, {{'g', "skeleton"}, {'s', "wall_shield"}},
          [this](LevelDefinition&) { Object("g")->SetStartDirection(Direction::East); });
    std::vector<Coordinate> heardFrom;
    const Subscription listening = game.Environment().onCue.Add([&](const Cue& cue) {
        // Notes the skeleton's cell at the time of the sound: in the shield's own cell when it
        // enters, and already one cell further when it leaves.
        if (cue.name == "shield_through")
            heardFrom.push_back(CellOf("g"));
    });
    Move("E");
    Tick(200);
    EXPECT_EQ(heardFrom, (std::vector<Coordinate>{{2, 0}, {3, 0}}));
}

TEST_F(HolesAndPortalsTest, AShieldProtectsFromArrowsFromEitherSide) {
    for (const std::string way : {"N", "S"}) {
        // The rabbit starts above the shield to go south, or below it to go north. Both ways end
        // at {3, 1}, in the row along which the turret faces.
        Build({way == "S" ? "   R" : "    ", "t..s", way == "N" ? "   R" : "    "},
              {{'t', "turret_wood_arrow"}, {'s', "wall_shield"}},
              [this](LevelDefinition&) { Object("t")->SetStartDirection(Direction::East); });
        Tick(45);
        Move(way);
        // Leaves time for arrows to arrive while the rabbit stands in the shield.
        Tick(60);
        ASSERT_TRUE(Entity("R")) << way;
        EXPECT_EQ(CellOf("R"), Coordinate(3, 1));
    }
}

} // namespace
} // namespace warren
