/*
 * Checks how a round is recorded, stored and ended. A Replay collects inputs by tick, and a
 * UserLevelReplay keeps it as JSON text that is parsed again when the replay is needed. GameState
 * holds the result of the running round, which the first ending settles, and its time.
 */
#include "TestLevel.h"
#include "level/GameState.h"
#include "level/UserLevelReplay.h"

#include <limits>

namespace warren {
namespace {

TEST(ReplayTest, IsStoredAsPlayed) {
    Replay replay;
    // The last gameplay tick and the end result are left out until they are set.
    EXPECT_EQ(ToJson(replay), R"({"randomSeed":0,"inputs":[],"stateHashes":[]})");
    EXPECT_EQ(replay.LastGameplayTick(), 120);

    replay.RecordInput(Direction::North, 30, -7);
    replay.lastGameplayTick = 250;
    replay.endResult = EndResult::Win;
    const UserLevelReplay stored(replay, EndResult::Win, 2);
    EXPECT_EQ(stored.jsonReplay, R"({"randomSeed":0,"inputs":[{"direction":1,"tick":30,"stateHash":-7}],)"
                                 R"("stateHashes":[],"lastGameplayTick":250,"endResult":1})");
    EXPECT_EQ(stored.GetReplay()->inputs[0].stateHash, -7);
    // The tickDuration is 30, the tick of the only input, not the 250 set as last gameplay tick.
    EXPECT_EQ(stored.ToString(), "[tickDuration: 30, stepCount: 1, endResult: Win, goldFoundCount: 2]");
    EXPECT_EQ(stored.GetReplay()->ToString(), "[Win][First Input: 30][Last Input: 30][Last Gameplay: 250]");
    EXPECT_FALSE(stored.IsEmpty());

    UserLevelReplay broken;
    EXPECT_TRUE(broken.IsEmpty());
    broken.jsonReplay = "{";
    // Text that cannot be parsed gives no replay, and the round then counts as empty.
    EXPECT_FALSE(broken.GetReplay());
    EXPECT_TRUE(broken.IsEmpty());
}

// The number of steps is limited, because even a short step takes time and memory to read.
TEST(ReplayTest, ReadsLongRoundsButLimitsTheNumberOfSteps) {
    Replay evening;
    // Uses the longest possible hash, -2147483648, so the text is long but within the limit of
    // steps.
    for (int32_t tick = 0; tick < 20'000; ++tick)
        evening.RecordInput(Direction::North, tick, std::numeric_limits<int32_t>::min());
    UserLevelReplay stored(evening, EndResult::Win, 3);
    stored.jsonReplay += ' '; // other programs may add spaces
    EXPECT_FALSE(stored.Read());

    UserLevelReplay empty;
    empty.jsonReplay = R"({"inputs":[{})";
    // With the first step this makes 60,001. The text is far shorter than the one above, so it is
    // the number of steps that is refused.
    for (int32_t step = 0; step < 60'000; ++step)
        empty.jsonReplay += ",{}";
    empty.jsonReplay += "]}";
    EXPECT_TRUE(empty.Read());
}

TEST(ReplayTest, FindsInputsByTick) {
    Replay replay;
    replay.RecordInput(Direction::North, 30, 1);
    replay.RecordInput(Direction::East, 75, 2);
    replay.RecordInput(Direction::South, 75, 3);
    replay.RecordInput(Direction::West, 200, 4);
    // As no last gameplay tick is set, it is 120 ticks after the last input: 200 + 120.
    EXPECT_EQ(replay.LastGameplayTick(), 320);
    EXPECT_EQ(replay.NextTickAfter(75), 200);
    EXPECT_FALSE(replay.NextTickAfter(200));
    // Tick 80 has no input of its own, so it has no successor, although an input follows at 200.
    EXPECT_FALSE(replay.NextTickAfter(80));
    // Of two inputs in the same tick the later one is found.
    EXPECT_EQ(replay.GetReplayInput(75)->direction, Direction::South);
    EXPECT_FALSE(replay.GetReplayInput(76));

    replay.RecordInput(Direction::West, 210, 5);
    EXPECT_EQ(replay.NextTickAfter(200), 210);
}

TEST(ReplayTest, HasALimitForItsLastTick) {
    constexpr int32_t Last = std::numeric_limits<int32_t>::max();
    Replay replay;
    replay.RecordInput(Direction::North, Last, 1);
    // Adding 120 to the largest int32_t would overflow. The result is limited to 1073741824,
    // whether it is derived or set.
    EXPECT_LE(replay.LastGameplayTick(), Last / 2 + 1);
    replay.lastGameplayTick = Last;
    EXPECT_LE(replay.LastGameplayTick(), Last / 2 + 1);
}

TEST(GameStateTest, RoundEndsOnce) {
    GameState state;
    EXPECT_TRUE(state.End(EndResult::Win));
    const DateTime endedAt = state.roundResult.endedAt;
    // A second ending is refused and must leave both the result and its time untouched.
    EXPECT_FALSE(state.End(EndResult::Lose));
    EXPECT_EQ(state.roundResult.endResult, EndResult::Win);
    EXPECT_EQ(state.roundResult.endedAt, endedAt);

    GameState hinted;
    hinted.roundResult.hintUsed = true;
    // Reaching the portal after a hint counts as UseHint, not as a win.
    hinted.OnEndPortalReached(nullptr);
    EXPECT_EQ(hinted.roundResult.endResult, EndResult::UseHint);
}

TEST(GameStateTest, CountsTimeOnlyWhenRecording) {
    GameState state;
    state.roundResult.time = 3;
    state.Start(false);
    EXPECT_EQ(state.roundResult.time, 3);
    state.StopRecordingTime();
    const float duration = state.roundResult.realDuration;
    // Stopping twice must not lengthen the duration.
    state.StopRecordingTime();
    EXPECT_EQ(state.roundResult.realDuration, duration);
    state.Start(true);
    EXPECT_EQ(state.roundResult.time, 0);
    EXPECT_TRUE(state.isRoundActive);
}

} // namespace
} // namespace warren
