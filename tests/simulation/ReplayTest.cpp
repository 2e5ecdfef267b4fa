// Plays every file of tests/replays, and compares the result with the recorded one. Each case is played with new
// entities, and then with reused ones.
//
// A new case needs no code. Write a file with the level (LevelDrawing.h) and the moves (MoveList.h):
//
//     {"about": "A stone crate sinks.", "rows": ["Rc. E"], "legend": {"c": "crate_stone"}, "moves": "EE"}
//
// Then let this program record the result:
//
//     WARREN_RECORD=name build/release/tests/simulation_tests --gtest_filter='*Replays*'
//
// This records all cases whose names begin with `name`; leave it empty for all cases. Check the
// changes before you commit them.

#include "InProject.h"
#include "play/ReplayCase.h"

#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "play/LevelGame.h"
#include "play/MoveList.h"
#include "play/TimedMoves.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

namespace warren {
namespace {

// Limit for recording a case that sets no number of ticks, in case it doesn't come to rest.
constexpr int MostTicks = 3000;
// How many ticks in a row the player must be at rest, with all moves made, before a recording
// ends.
constexpr int TicksAtRest = 60;

std::filesystem::path Folder() {
    return InProject("tests/replays");
}

// The names become both file names and test names, and GoogleTest accepts only letters, digits and
// underscores in the latter. A directory is listed in no particular order, so sorting keeps the
// order of the tests stable.
std::vector<std::string> CaseNames() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Folder()))
        names.push_back(file.path().stem().string());
    std::sort(names.begin(), names.end());
    return names;
}

std::shared_ptr<Level> MakeLevel(const ReplayCase& played) {
    auto level = std::make_shared<Level>();
    level->theme = played.theme;
    level->StoreLevelDefinition(*played.MakeLevel());
    return level;
}

class Replays : public testing::TestWithParam<std::string> {
protected:
    // Read from the file before each test. Record() overwrites its results, so the checks after it
    // use the new ones.
    ReplayCase played;

    void SetUp() override {
        // A fatal failure here keeps the body of the test from running with an empty case.
        Result<ReplayCase> read = ReadRecord<ReplayCase>(File());
        ASSERT_TRUE(read) << read.Error();
        played = std::move(*read);
    }

    static std::filesystem::path File() { return Folder() / (GetParam() + ".json"); }

    // Without the variable nothing is recorded. An empty value is a prefix of every name and so
    // selects all cases.
    static bool IsToBeRecorded() {
        const char* prefix = std::getenv("WARREN_RECORD");
        return prefix && GetParam().starts_with(prefix);
    }

    // Plays the moves of the case and writes the file back with the replay, the end result and the
    // hash.
    void Record() {
        Scene scene;
        LevelGame game{scene};
        game.Manager().replayModule.checksStates = true;
        ASSERT_FALSE(game.Load(MakeLevel(played), {.randomSeed = 1}));

        MoveList moves(played.moves);
        const TimedMoves inputs(played.inputs);
        const int lastTick = played.ticks > 0 ? played.ticks : MostTicks;
        // Ends with the round, at the tick limit, or after TicksAtRest quiet ticks in a row.
        for (int rest = 0; rest < TicksAtRest && !game.Manager().gameState->HasEnded();) {
            if (game.Environment().gameplayTick == lastTick)
                break;
            inputs.BeforeTick(game);
            moves.BeforeTick(game);
            game.Tick();
            const bool isOver = moves.IsOver() && inputs.AreOver(game.Environment().gameplayTick);
            // A single restless tick starts the count again: after 59 quiet ticks and a movement,
            // another 60 are needed. If the case sets its ticks, the count stays at 0, and only
            // the limit or the end of the round stops the loop.
            rest = played.ticks == 0 && isOver && game.IsPlayerAtRest() ? rest + 1 : 0;
        }
        // Keeps a recording that was cut off at the limit from being written. If the round has
        // ended, moves may be left over.
        ASSERT_TRUE(moves.IsOver() || game.Manager().gameState->HasEnded()) << "not all moves were taken";

        played.replay = game.Manager().replayModule.FinishRecording();
        played.endResult = game.Manager().gameState->roundResult.endResult;
        played.stateHash = game.StateHash();
        // Parsed again only to be indented with tabs. It must be ordered_json, as plain
        // nlohmann::json would sort the keys by name.
        const std::string json = nlohmann::ordered_json::parse(ToJson(played)).dump(1, '\t');
        ASSERT_FALSE(Files::Write(File(), json + "\n"));
    }

    // Plays up to the last recorded tick and compares the outcome. It expects a game that was just
    // loaded or reset, since it goes by the current gameplayTick. A replay without a last tick is
    // compared at once, without any tick.
    void ExpectSameRound(LevelGame& game, const std::string& when) {
        const int lastTick = played.replay.lastGameplayTick.value_or(0);
        while (game.Environment().gameplayTick < lastTick && !HasFailure())
            game.Tick();
        EXPECT_EQ(game.Manager().gameState->roundResult.endResult, played.endResult) << when;
        EXPECT_EQ(game.StateHash(), played.stateHash) << when << "\n" << game.Environment().StateDescription();
    }
};

TEST_P(Replays, EndAsRecorded) {
    if (IsToBeRecorded())
        Record();

    Scene scene;
    LevelGame game{scene};
    ReplayModule& module = game.Manager().replayModule;
    module.checksStates = true;
    // FAIL() only leaves the lambda, but the failure is noted, and HasFailure() then ends the
    // loops of the test.
    module.onFail.AddForever([](const std::string& message) { FAIL() << message; });

    // Holds a pointer to the replay, which must live as long as the rounds that use it. It does,
    // because it belongs to the fixture.
    const GameplayManager::Options options = {.replay = &played.replay};
    ASSERT_FALSE(game.Load(MakeLevel(played), options));
    ExpectSameRound(game, "the first time");
    // Counts rounds, not resets: round 2 follows the first reset and round 3 the second.
    for (int round = 2; round <= 3 && !HasFailure(); ++round) {
        game.Manager().ResetEnvironment(options);
        ExpectSameRound(game, "after " + std::to_string(round - 1) + " resets");
    }
    // Loads into the same game once more, so that building a level is also tested with what the
    // earlier rounds left behind.
    ASSERT_FALSE(game.Load(MakeLevel(played), options));
    ExpectSameRound(game, "built anew from warm pools");
}

// Plays the level twice, with and without sleeping components, and compares the states after each tick.
void ExpectSameWithoutSleep(const std::shared_ptr<Level>& level, const GameplayManager::Options& options,
                            int lastTick) {
    // Each game has a scene of its own, so that neither can influence the other through it.
    Scene scenes[2];
    LevelGame sleepy{scenes[0]};
    LevelGame sleepless{scenes[1]};
    // Set before the load, so that it already applies while the level is built.
    sleepless.Environment().letsComponentsSleep = false;
    ASSERT_FALSE(sleepy.Load(level, options));
    ASSERT_FALSE(sleepless.Load(level, options));
    // The games advance in step, so a failure names the first tick in which they differ and not
    // just a wrong end.
    while (sleepy.Environment().gameplayTick < lastTick) {
        sleepy.Tick();
        sleepless.Tick();
        ASSERT_EQ(sleepy.StateHash(), sleepless.StateHash()) << "in tick " << sleepy.Environment().gameplayTick;
    }
}

TEST_P(Replays, AreTheSameWithoutSleepingComponents) {
    ExpectSameWithoutSleep(MakeLevel(played), {.replay = &played.replay}, played.replay.lastGameplayTick.value_or(0));
}

// No replay and no moves here: for 300 ticks the levels are left to what happens by itself, from
// the same seed in both games.
TEST(CrowdedLevels, AreTheSameWithoutSleepingComponents) {
    for (const char* name : {"forest", "hell", "snow_lobby"}) {
        const auto file = InProject("tests/level/levels/" + std::string(name) + ".json");
        Result<Level> level = ReadRecord<Level>(file);
        ASSERT_TRUE(level) << level.Error();
        ExpectSameWithoutSleep(std::make_shared<Level>(std::move(*level)), {.randomSeed = 1}, 300);
    }
}

// The folder is read when the program runs, so a new file becomes a test without a build.
INSTANTIATE_TEST_SUITE_P(All, Replays, testing::ValuesIn(CaseNames()), [](const auto& info) { return info.param; });

} // namespace
} // namespace warren
