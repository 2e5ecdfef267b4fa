// Tests hints and slow time. Runs whole frames, as the real game does, instead of single ticks.

#include "InProject.h"
#include "LevelFixture.h"

#include "engine/MainLoop.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"

#include <optional>

namespace warren {
namespace {

// Plays shipped levels with their stored solutions, either as a plain replay or as a hint in which
// a guide shows each move before the rabbit makes it.
struct HintTest : LevelFixture {
    MainLoop loop{scene};
    std::string failure;
    // Declared after the string that its callback writes to, so it is also destroyed before that
    // string.
    Subscription failed = game.Manager().replayModule.onFail.Add([this](const std::string& why) { failure = why; });

    GameplayManager& Manager() { return game.Manager(); }

    void Frames(int count) {
        while (count-- > 0)
            loop.RunFrame(MainLoop::FixedDelta);
    }

    // Loads with a fixed random seed, so that each run of a test sees the same round. A failed
    // ASSERT leaves only this function, and the calling test goes on.
    void LoadShipped(const std::string& file) {
        auto read = ReadRecord<Level>(file);
        ASSERT_TRUE(read) << read.Error();
        level = std::make_shared<Level>(std::move(*read));
        ASSERT_FALSE(game.Load(level, {.randomSeed = 7}));
    }

    // The level must carry a validation with a replay.
    const Replay& Solution() const { return *level->validation->replay->GetReplay(); }

    // Starts the round anew. In the mask each bit stands for one piece of gold, so 7 marks the
    // lowest three as found.
    void BeginHint(uint32_t goldFound = 0) {
        Manager().ResetEnvironment({.replay = &Solution(), .isHint = true, .goldFoundMask = goldFound});
    }

    // Looks the guide up anew on each call. The result is null while there is no guide, which the
    // tests use to see that a hint is over.
    LevelEntity* Guide() { return game.Environment().EntityWithName("bramblewick"); }

    // Waits until the guide starts to show the first move.
    void AwaitGuide() {
        for (int frames = 0; frames < 60 && !Manager().hintModule.IsAwaitingPlayerInput(); ++frames)
            Frames(1);
        ASSERT_TRUE(Manager().hintModule.IsAwaitingPlayerInput());
    }
};

// What the round looked like at one tick. Two runs are equal if their lists of moments are, since
// the comparison covers all three members.
struct Moment {
    int tick;
    int32_t hash;
    int chance; // the next random number of the level, which shows the state of its random generator

    bool operator==(const Moment&) const = default;
};

TEST_F(HintTest, WinsEveryShippedLevelWithoutChangingTheRound) {
    Manager().replayModule.checksStates = true;
    for (const auto& file : std::filesystem::directory_iterator(InProject("content/levels"))) {
        if (file.path().extension() != ".json")
            continue;
        SCOPED_TRACE(file.path().stem());
        LoadShipped(file.path());
        const auto play = [this] {
            std::vector<Moment> moments;
            const LevelEnvironment& environment = game.Environment();
            // The limit ends a round whose solution gets stuck. The result is then not UseHint,
            // and the test fails instead of hanging.
            for (int frames = 0; frames < 3000 && !Manager().gameState->HasEnded(); ++frames) {
                Frames(1);
                // The state hash needs the rabbit, so recording stops when it is gone.
                if (!environment.localPlayer)
                    break;
                // Draws from a copy. Drawing from the level's own generator would change the round
                // that is being observed.
                Random next = environment.random;
                // The level stands still while the guide walks, so many frames can share one tick.
                // Keeping one moment per tick makes a guided run comparable with one that never
                // paused.
                if (moments.empty() || moments.back().tick != environment.gameplayTick)
                    moments.push_back(
                        {environment.gameplayTick, environment.StateHash(*environment.localPlayer), next.Next(1000)});
            }
            return moments;
        };
        // Plays the solution once without a guide, as the measure for the guided run below.
        Manager().ResetEnvironment({.replay = &Solution()});
        const auto alone = play();
        BeginHint(7);
        const auto guided = play();
        // A round that a hint finishes ends as UseHint and not as Win.
        EXPECT_EQ(Result(), EndResult::UseHint) << failure;
        EXPECT_TRUE(alone == guided);
        Frames(2);
        EXPECT_FALSE(Guide());
    }
}

TEST_F(HintTest, PausesTheLevelWhileTheGuideWalksAhead) {
    LoadShipped(InProject("content/levels/01_hop_to_it.json"));
    // A long delay, so that the level is still held after the 20 frames below.
    Manager().hintModule.playerInputDelay = 1;
    BeginHint();
    AwaitGuide();
    const int tick = game.Environment().gameplayTick;
    const Vector2 rabbit = game.Environment().localPlayer->WorldCenter();
    Frames(20);
    EXPECT_EQ(game.Environment().gameplayTick, tick);
    // The guide stands exactly one step ahead of the rabbit, in the direction of the solution's
    // first input.
    EXPECT_EQ(Guide()->WorldCenter(), rabbit + DirectionExtensions::ToVector2(Solution().inputs.front().direction));
    EXPECT_FALSE(Manager().gameState->IsRecordingTime());
    EXPECT_FALSE(Manager().ShouldAcceptPlayerInput());

    // Resuming from a pause normally lets the clock run again, but it must stay stopped while the
    // hint holds the level.
    Manager().Pause();
    Manager().Resume();
    EXPECT_FALSE(Manager().gameState->IsRecordingTime());
    for (int frames = 0; frames < 40 && Manager().hintModule.IsAwaitingPlayerInput(); ++frames)
        Frames(1);
    // The hold is over now, and one more frame lets the level's ticks advance.
    Frames(1);
    EXPECT_GT(game.Environment().gameplayTick, tick);
    EXPECT_TRUE(Manager().gameState->IsRecordingTime());
}

TEST_F(HintTest, WaitsLongerAfterACrateWasPushed) {
    // The solution of this level begins with two moves, and then one that pushes a crate.
    LoadShipped(InProject("content/levels/02_crate_expectations.json"));
    BeginHint();
    std::vector<int> framesHeld;
    for (int moves = 0; moves < 4; ++moves) {
        AwaitGuide();
        // A new element starts at 0 and is counted up in place. The reference is taken anew in
        // each round, as growing the vector can move its elements.
        int& held = framesHeld.emplace_back();
        for (; held < 100 && Manager().hintModule.IsAwaitingPlayerInput(); ++held)
            Frames(1);
    }
    // Entries 0 to 2 are the waits before the first three moves, and entry 3 is the wait after the
    // push. Only that last one may be longer, by more than a factor of two.
    EXPECT_EQ(framesHeld[0], framesHeld[2]);
    EXPECT_GT(framesHeld[3], 2 * framesHeld[2]);
}

TEST_F(HintTest, TheGuideStaysAheadOfARabbitThatSlides) {
    LoadShipped(InProject("content/levels/11_slippery_when_wet.json"));
    BeginHint();
    AwaitGuide();
    int framesTogether = 0;
    int frames = 0;
    for (; frames < 3000 && !Manager().gameState->HasEnded(); ++frames) {
        Frames(1);
        if (Guide() && game.Environment().localPlayer->DistanceTo(*Guide()) < 0.5f)
            ++framesTogether;
    }
    EXPECT_EQ(Result(), EndResult::UseHint);
    // The two may be close together in less than a tenth of the frames: of 600 frames, at most 59.
    EXPECT_LT(framesTogether * 10, frames);
}

// Stops the hint at each of its stages: before the first move, while the guide walks, and while the rabbit walks.
TEST_F(HintTest, ReturnsControlToThePlayerWhenItIsStopped) {
    LoadShipped(InProject("content/levels/01_hop_to_it.json"));
    Manager().hintModule.playerInputDelay = 0.05f;
    // Each number of frames is tried with both ways to stop, which makes 14 hints in all.
    for (const int frames : {0, 5, 16, 18, 22, 27, 31}) {
        for (const bool bySlowTime : {false, true}) {
            SCOPED_TRACE(frames);
            BeginHint();
            Frames(frames);
            ASSERT_TRUE(Guide());
            // Slow time and hints exclude each other, so a request for slow time has to end the
            // hint as well.
            if (bySlowTime)
                Manager().slowTimeModule.QueueBeginSlowTime();
            else
                Manager().replayModule.Stop();
            // Waits until the current move is finished.
            Frames(40);
            EXPECT_FALSE(Guide());
            EXPECT_FALSE(Manager().hintModule.IsActive());
            EXPECT_TRUE(Manager().ShouldAcceptPlayerInput());
            EXPECT_TRUE(Manager().gameState->IsRecordingTime());
            const size_t sessions = Manager().replayModule.sessionReplays.size();
            // Ends the round the way a restart does, which must not add a session replay after a
            // hint.
            Manager().gameState->End(EndResult::Restart);
            Frames(2);
            EXPECT_EQ(Manager().replayModule.sessionReplays.size(), sessions)
                << "a round that a hint began must not count as played";
        }
    }
}

TEST_F(HintTest, EndsSlowTimeImmediately) {
    LoadShipped(InProject("content/levels/01_hop_to_it.json"));
    Frames(3);
    Manager().slowTimeModule.QueueBeginSlowTime();
    Frames(2);
    // In slow time a synced step covers one tick instead of two.
    EXPECT_EQ(game.Environment().SyncedDeltaTicks(), 1);
    // No frame runs between this call and the checks, so the new round must have normal speed at
    // once.
    BeginHint();
    EXPECT_EQ(game.Environment().SyncedDeltaTicks(), 2);
    EXPECT_FALSE(Manager().gameState->roundResult.slowTimeUsed);
}

TEST_F(HintTest, SlowTimeBeginsWithAnEvenTickAndStaysInTheNextRound) {
    LoadShipped(InProject("content/levels/04_got_your_goat.json"));
    Frames(20);
    // Starts from an even tick. The request is then still waiting after one frame and active after
    // two.
    if (game.Environment().gameplayTick % 2 != 0)
        Frames(1);
    Manager().slowTimeModule.QueueBeginSlowTime();
    Frames(1);
    EXPECT_FALSE(Manager().slowTimeModule.IsActive());
    Frames(1);
    EXPECT_TRUE(Manager().slowTimeModule.IsActive());

    Manager().ResetEnvironment({.randomSeed = 1});
    // The new round begins in slow time, so it counts as used from the start. After slow time has
    // ended, the next reset begins with a clear mark.
    EXPECT_TRUE(Manager().gameState->roundResult.slowTimeUsed);
    Manager().slowTimeModule.QueueEndSlowTime();
    Frames(2);
    EXPECT_EQ(game.Environment().SyncedDeltaTicks(), 2);
    Manager().ResetEnvironment({.randomSeed = 1});
    EXPECT_FALSE(Manager().gameState->roundResult.slowTimeUsed);
}

} // namespace
} // namespace warren
