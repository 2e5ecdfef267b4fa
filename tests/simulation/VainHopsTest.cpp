/*
 * Checks when VainHops regards the player's hops as too many that lead to nothing. The tests move
 * through small levels and ask after each stretch whether the hops are many: new places, switched
 * levers and pushed crates must set the count back, machines that move by themselves must not. The
 * recorded winning rounds of the shipped levels serve as a check against false alarms.
 */
#include "LevelFixture.h"

#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "play/VainHops.h"

namespace warren {
namespace {

// Watches the fixture's game from construction on, before any level is loaded, so one VainHops
// follows all levels and resets of a test.
struct VainHopsTest : LevelFixture {
    VainHops hops;

    VainHopsTest() { hops.Watch(game.Manager()); }
};

TEST_F(VainHopsTest, AreThoseOfWhoeverKnowsAllPlacesAndChangesNothing) {
    Build({"R...", "....", ".#cl"}, {{'c', "crate_metal"}, {'l', "lever_metal"}});
    // Visits all eight cells of the two upper rows once: along the first to the east, down, and
    // back to the west.
    Move("EEESWWW");
    EXPECT_FALSE(hops.AreMany());
    Move("NEEESWWWNEEEWE");
    // The same cells again, with nothing changed, so now the hops count.
    EXPECT_TRUE(hops.AreMany());
    Move("SS");
    EXPECT_FALSE(hops.AreMany()) << "the lever is switched";
    Move("WWWNEEESWE");
    EXPECT_FALSE(hops.AreMany()) << "he goes where he may find what it did";
    Move("WEWEWEWEWEWEWEWE");
    EXPECT_TRUE(hops.AreMany());
    Move("WWWS");
    EXPECT_FALSE(hops.AreMany()) << "he hasn't been there";
    Move("NSNSNSNSNSNSNSNS");
    EXPECT_TRUE(hops.AreMany());
    Move("NEES");
    EXPECT_FALSE(hops.AreMany()) << "the crate is pushed";
    Move("NSNSNSNSNSNSNSNSNSNSNSNS"); // while it sinks something does change
    EXPECT_TRUE(hops.AreMany());
    // A reset begins a new round, and the hops of the old one must not carry over.
    game.Manager().ResetEnvironment({});
    EXPECT_FALSE(hops.AreMany());
}

// What moves by itself is nothing that he has changed.
TEST_F(VainHopsTest, AreCountedWhileMachinesGoOn) {
    Build({"R....", ".....", "s...."}, {{'s', "saw_metal"}},
          [this](LevelDefinition&) { Object("s")->positionalMovement = PositionalMovement(Coordinate(4, 0)); });
    // The saw goes back and forth along the lowest row all the time, while the player hops between
    // two cells he knows.
    Move("EWEWEWEWEWEWEWEW");
    EXPECT_TRUE(hops.AreMany());
}

TEST_F(VainHopsTest, AreNoneOfTheWayToAWin) {
    for (const std::string& name : Resources::List("levels", ".json")) {
        auto read = ReadRecord<Level>(*Resources::PathOf(name));
        ASSERT_TRUE(read) << read.Error();
        // Kept in the fixture because the replay pointer below leads into this level, which must
        // outlive the round.
        level = std::make_shared<Level>(std::move(*read));
        const Replay* replay = level->validation->replay->GetReplay();
        ASSERT_FALSE(game.Load(level, {.replay = replay}));
        while (!game.Manager().gameState->HasEnded() && game.Environment().gameplayTick <= replay->LastGameplayTick()) {
            game.Tick();
            // Asked after each tick and not only at the end, since a later change could hide an
            // alarm in the middle of the round.
            ASSERT_FALSE(hops.AreMany()) << name;
        }
    }
}

} // namespace
} // namespace warren
