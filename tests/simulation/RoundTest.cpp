/*
 * Plays small drawn levels to check how a round begins, ends, fails and starts over. Most tests
 * build a level from rows of characters, advance it by a fixed number of ticks, and then look at
 * the game's events, log, entities or state hash. The game and the helpers for building and
 * ticking come from LevelFixture.
 */
#include "LevelFixture.h"

#include "core/Logger.h"
#include "level/LevelFactory.h"
#include "play/MoveList.h"
#include "simulation/entities/destruction/DestroyComponent.h"

#include <stdexcept>

namespace warren {
namespace {

struct RoundTest : LevelFixture {
    // Offers the list a chance to move before each tick. It runs exactly the given number of
    // ticks, even if the moves are over sooner, so the number must leave time for all of them.
    void Play(const std::string& moves, int ticks) {
        for (MoveList list(moves); ticks > 0; --ticks) {
            list.BeforeTick(game);
            Tick();
        }
    }
};

TEST_F(RoundTest, TheTemplateLevelCanBeWon) {
    Random random(1);
    ASSERT_FALSE(game.Load(std::make_shared<Level>(LevelFactory::TemplateLevel(random)), {}));
    // Two steps north must be enough to win, within 40 ticks.
    Play("NN", 40);
    EXPECT_EQ(Result(), EndResult::Win);
}

TEST_F(RoundTest, StartsWithTheFirstMoveAndEndsOnce) {
    Build({"R.E"});
    int starts = 0;
    int ends = 0;
    game.Manager().onRoundStart.AddForever([&starts] { ++starts; });
    game.Manager().onRoundEnded.AddForever([&ends](const RoundResult&) { ++ends; });

    // Waiting alone, however long, must not start the round.
    Tick(100);
    EXPECT_FALSE(game.Manager().IsRoundActive());
    Play("EE", 30);
    // The exit is two cells to the east, so the round is over by now. Pausing and resuming must
    // not raise either event a second time.
    game.Manager().Pause();
    Tick(5);
    game.Manager().Resume();
    Tick(30);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(ends, 1);
}

TEST_F(RoundTest, DoesNotStartAfterItsEnd) {
    Build({"R.E"});
    int starts = 0;
    game.Manager().onRoundStart.AddForever([&starts] { ++starts; });
    Tick(20);
    game.Move(Direction::East);
    game.Manager().gameState->End(EndResult::Restart); // the player moves and restarts in the same tick
    // The move was requested, but no tick has run since. If the round could still start after its
    // end, it would do so in these ticks.
    Tick(3);
    EXPECT_EQ(starts, 0);
    EXPECT_FALSE(game.Manager().gameState->IsRecordingTime());
}

TEST_F(RoundTest, AnExceptionIsLoggedWithItsTick) {
    Build({"R."});
    Tick(20);
    const Subscription cues =
        game.Environment().onCue.Add([](const Cue&) { throw std::runtime_error("out of carrots"); });
    game.Move(Direction::East);
    EXPECT_THROW(Tick(), std::runtime_error);
    // Reads the newest entry, so nothing else may be logged after the exception.
    const std::string line = Logger::GetPopulatedLogEntries().back().message;
    // 20 ticks went by before, so the exception falls into the 21st.
    EXPECT_NE(line.find("[21]"), std::string::npos) << line;
    EXPECT_NE(line.find("out of carrots"), std::string::npos) << line;
}

// Tries each name in two places: as the object "x" in the level, and as the content "y" of the
// crate. Neither may become an entity, and the level must still load and run.
TEST_F(RoundTest, ObjectsThatAreNotInTheCatalogueAreIgnored) {
    for (const std::string name : {"follower", "element_pit", "turret", "character", "nonsense"}) {
        Build({"R..c"}, {{'c', "crate_wood"}}, [&](LevelDefinition& level) {
            const auto object = std::make_shared<TileObject>(name, "x");
            object->startCoordinate = {2, 0};
            level.Insert(object);
            level.SetContainedObject(Object("c"), ContainedTileObject{.id = "y", .name = name, .startFeatureMask = {}});
        });
        Tick(20);
        EXPECT_FALSE(Entity("x")) << name;
        // The content would only appear once the crate is destroyed, so "y" can't be judged
        // before.
        Entity("c")->destroyComponent->DestroyByEntity(*Entity("R"));
        EXPECT_FALSE(Entity("y")) << name;
    }
}

// Crate, goat, bomb, turret, spikes and gold together leave many kinds of state behind. Anything
// that a reset forgets would change the hash of the second round.
TEST_F(RoundTest, IsTheSameAfterFiftyResets) {
    Build({"R.c.g..", "..b...#", "w..k.*E"}, {{'c', "crate_wood"},
                                              {'g', "goat"},
                                              {'b', "bomb"},
                                              {'w', "turret_metal_fire"},
                                              {'k', "spikes_metal"},
                                              {'*', "gold"}});
    const std::string moves = "SEENESWE";
    Play(moves, 300);
    const int32_t first = game.StateHash();
    // The resets follow one another without a tick in between, so small leftovers can add up
    // before the moves are played again.
    for (int round = 1; round <= 50; ++round)
        game.Manager().ResetEnvironment({.randomSeed = 1});
    Play(moves, 300);
    EXPECT_EQ(game.StateHash(), first);
}

} // namespace
} // namespace warren
