/*
 * Drives an animation player with fixed time steps and compares the order of everything it
 * reports. Listeners append to one log: starts through the state itself, events and completions
 * through each watched entry. LogOf clears this text, advances once and returns what was added, so
 * starts logged while a test sets up its tracks drop out. Times carry over from one call to the
 * next, so the steps of a test build on each other.
 */
#include "engine/AnimationState.h"

#include "AllocationCount.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

class AnimationStateTest : public testing::Test {
protected:
    // Logs all events as "name!" (start), "name.event" and "name$" (end).
    std::shared_ptr<TrackEntry> Watch(std::shared_ptr<TrackEntry> entry) {
        entry->onEvent.AddForever(
            [this](TrackEntry& told, const AnimationEvent& event) { log += told.Name() + "." + event.name + " "; });
        entry->onComplete.AddForever([this](TrackEntry& told) { log += told.Name() + "$ "; });
        return entry;
    }

    std::string LogOf(float delta) {
        log.clear();
        state.Update(delta);
        return log;
    }

    // The events of "walk" are given latest first, yet must be told in order of time. "pose" has
    // no length at all.
    const AnimationSet animations{{
        {"walk", 4, {{4, "right"}, {0, "left"}}},
        {"spawn", 10, {{6, "landing"}, {6, "dust"}}},
        {"pose", 0, {}},
    }};
    // Declared before the state and the subscription, whose listeners write to it, so it is
    // destroyed after them.
    std::string log;
    AnimationState state{animations};
    const Subscription starts = state.onStart.Add([this](TrackEntry& entry) { log += entry.Name() + "! "; });
};

TEST_F(AnimationStateTest, LoopsRepeatExactly) {
    Watch(state.SetAnimation(0, "walk", true));
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(LogOf(1), "walk.left ");
        EXPECT_EQ(LogOf(1), "");
        EXPECT_EQ(LogOf(1), "");
        // The event at 4 belongs to the round that ends there. The one at 0 waits until time moves
        // on, so it is not told in this step.
        EXPECT_EQ(LogOf(1), "walk.right walk$ ");
    }
    // From a loop start, 9 s cover two ends and 1 s more. Only one full round is told, followed by
    // the start of the last.
    EXPECT_EQ(LogOf(9), "walk.left walk.right walk$ walk.left ");
    EXPECT_EQ(state.Current(0)->Time(), 1);
}

TEST_F(AnimationStateTest, CompletesOnceAndStaysAtItsEnd) {
    const auto spawn = Watch(state.SetAnimation(0, "spawn"));
    spawn->timeScale = 2;
    // The two scales multiply to 1, so the steps below are also seconds of the animation.
    state.timeScale = 0.5f;
    EXPECT_EQ(LogOf(5), "");
    // Time is exactly 6 now: an event is told as soon as its time is reached. Two at the same time
    // keep the order of the set.
    EXPECT_EQ(LogOf(1), "spawn.landing spawn.dust ");
    EXPECT_FALSE(spawn->IsComplete());
    // The step goes far past the end, but the time stops at 10 and the completion is told once.
    EXPECT_EQ(LogOf(100), "spawn$ ");
    EXPECT_EQ(LogOf(100), "");
    EXPECT_EQ(spawn->Time(), 10);
    EXPECT_EQ(state.Current(0), spawn);
}

TEST_F(AnimationStateTest, DoesNotAdvanceWithoutSpeed) {
    const auto pose = Watch(state.SetAnimation(0, "pose"));
    pose->timeScale = 0;
    EXPECT_EQ(LogOf(1), "");
    pose->timeScale = 1;
    EXPECT_EQ(LogOf(0), "");
    // An animation without length still needs a step of more than zero to complete; neither a zero
    // scale nor a zero step is enough.
    EXPECT_EQ(LogOf(1), "pose$ ");
}

TEST_F(AnimationStateTest, JumpsSkipEarlierEvents) {
    const auto spawn = Watch(state.SetAnimation(0, "spawn"));
    spawn->SetTime(6);
    // A jump to exactly 6 leaves the events at 6 to be told by the next update.
    EXPECT_EQ(LogOf(1), "spawn.landing spawn.dust ");
    spawn->SetTime(99);
    EXPECT_EQ(spawn->Time(), 10);
    EXPECT_EQ(LogOf(1), "spawn$ ");
    spawn->SetTime(8);
    // Jumping back from the end lets the entry complete a second time. The events at 6 lie before
    // 8 and stay silent.
    EXPECT_EQ(LogOf(2), "spawn$ ");

    // A listener that jumps back to its own event must not cause an endless loop.
    const Subscription holds = spawn->onEvent.Add([](TrackEntry& entry, const AnimationEvent& event) {
        entry.SetTime(event.time);
        entry.timeScale = 0;
    });
    spawn->SetTime(0);
    // The listener stops the entry at 6, so "dust", due at the same time, is not told either.
    EXPECT_EQ(LogOf(7), "spawn.landing ");
    EXPECT_EQ(spawn->Time(), 6);
}

TEST_F(AnimationStateTest, QueuedAnimationsStartWithoutDelay) {
    Watch(state.SetAnimation(0, "walk", true));
    Watch(state.AddAnimation(0, "spawn"));
    Watch(state.AddAnimation(0, "walk", true, 12));
    EXPECT_EQ(LogOf(3), "walk.left ");
    // Without a delay "spawn" waits for the loop to end at 4. The step reaches 11, and the
    // remaining 7 s go to "spawn", which passes its events at 6.
    EXPECT_EQ(LogOf(8), "walk.right walk$ spawn! spawn.landing spawn.dust ");
    EXPECT_EQ(state.Current(0)->Time(), 7);
    EXPECT_EQ(LogOf(4), "spawn$ ") << "the animation must wait at its end until the delay of the next one is over";
    // "spawn" has run for 11 s, so its successor starts after 1 s more, at the delay of 12, and
    // gets the other second.
    EXPECT_EQ(LogOf(2), "walk! walk.left ");
    EXPECT_EQ(state.Current(0)->Time(), 1);

    Watch(state.AddAnimation(0, "spawn", false, 1));
    // "walk" is at 1 s when this is queued. It is cut off 1 s later, before its event at 4, and
    // "spawn" gets the other 2 s.
    EXPECT_EQ(LogOf(3), "spawn! ") << "a short delay must interrupt the current loop";
    EXPECT_EQ(state.Current(0)->Time(), 2);
    EXPECT_EQ(state.AddAnimation(3, "walk")->Track(), 3);
    EXPECT_EQ(log, "spawn! walk! ") << "an animation on an empty track must start immediately";
}

TEST_F(AnimationStateTest, ListenersMaySetAndClear) {
    const auto first = Watch(state.SetAnimation(1, "walk"));
    state.AddAnimation(1, "pose");
    Watch(state.SetAnimation(2, "walk"));
    // Runs in the middle of an update and changes the entry's own track, an earlier one and later
    // ones. The update has to carry on with whatever the tracks hold afterwards.
    first->onComplete.AddForever([&](TrackEntry&) {
        Watch(state.SetAnimation(0, "walk"));
        Watch(state.SetAnimation(1, "walk"));
        state.ClearTrack(2);
        Watch(state.SetAnimation(3, "walk"));
    });
    // Added after the listener that replaces the entry, so it must not be reached; its text would
    // show up in the log.
    first->onComplete.AddForever([&](TrackEntry&) { log += "replaced, but told"; });

    // Track 2 is cleared before its turn and logs nothing. The queued "pose" is dropped by the new
    // animation on track 1, so it never starts.
    EXPECT_EQ(LogOf(7), "walk.left walk.right walk$ walk! walk! walk! ");
    EXPECT_EQ(state.Current(2), nullptr);
    for (const int track : {0, 1, 3})
        EXPECT_EQ(state.Current(track)->Time(), 0) << "animations set by a listener must start with the next update";
    EXPECT_EQ(first->Name(), "walk");
    EXPECT_EQ(first->Time(), 4) << "an entry that is still referenced must not be reused";

    state.Current(0)->onEvent.AddForever([&](TrackEntry&, const AnimationEvent&) { state.ClearTracks(); });
    EXPECT_EQ(LogOf(7), "walk.left ");
    // Clearing empties the tracks but keeps their four slots.
    EXPECT_EQ(state.Tracks(), std::vector<std::shared_ptr<TrackEntry>>(4));
}

TEST_F(AnimationStateTest, UnknownAnimationsChangeNothing) {
    const auto walk = state.SetAnimation(0, "walk");
    EXPECT_EQ(state.SetAnimation(0, "fly"), nullptr);
    EXPECT_EQ(state.AddAnimation(0, "fly"), nullptr);
    EXPECT_EQ(state.Current(0), walk);
}

TEST_F(AnimationStateTest, RunningAnimationsAllocateNothing) {
    int rounds = 0;
    state.SetAnimation(0, "walk", true)->onComplete.AddForever([&](TrackEntry&) { ++rounds; });
    state.SetAnimation(8, "spawn");
    // Taken after the setup, which may allocate, so the comparison covers the updates alone.
    const size_t before = AllocationCount();
    for (int tick = 0; tick < 100; ++tick)
        state.Update(1);
    EXPECT_EQ(AllocationCount(), before);
    // 100 steps of one second make 25 rounds of 4 s, which proves that the loop was really
    // running.
    EXPECT_EQ(rounds, 25);
}

} // namespace
} // namespace warren
