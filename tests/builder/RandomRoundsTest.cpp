// Plays random levels with random input, fast and slow, a quarter of them in slow motion. In each round, RoundFaults
// must find nothing, the player must be able to move at the end, and a replay must have the same result.
//
//     WARREN_RANDOM_ROUNDS=1001-20000 build/release/tests/builder_tests --gtest_filter='RandomRounds.*'
//
// plays other levels. A failure names the level. After a crash, the last line of the log names it.

#include "RandomLevel.h"
#include "RoundFaults.h"

#include "engine/Console.h"
#include "engine/Reproducible.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

namespace warren {
namespace {

constexpr int TicksOfRound = 500;
constexpr int TicksWithoutKeys = 250;
constexpr int Patience = 400;

// Presses keys in bursts, with long pauses in between. Seldom jumps into the water.
class Player {
public:
    explicit Player(int32_t seed) : _random(seed), _next(_chance.Happens(4) ? _chance.Between(100, 300) : 16) {}

    void BeforeTick(LevelGame& game) {
        if (game.Environment().gameplayTick + 1 < _next)
            return;
        for (int i = 0; i == 0 || (i < 9 && !IsGroundAhead(game.Environment())); ++i) {
            if (i > 0 || !_chance.Happens(3))
                _direction = static_cast<Direction>(_chance.Between(1, 4));
        }
        game.Move(_direction);
        _next += _chance.Happens(12) ? _chance.Between(20, 120) : _chance.Between(1, _slowest);
        if (_chance.Happens(20))
            _slowest = _chance.Between(1, 12);
    }

private:
    bool IsGroundAhead(const LevelEnvironment& environment) const {
        const Vector2 landing = MovementComponentExtensions::ProjectedLandingPosition(environment.localPlayer);
        return environment.GroundEntityAtPosition(landing + DirectionExtensions::ToVector2(_direction)) != nullptr;
    }

    Random _random;
    Chance _chance{_random};
    Direction _direction = Direction::East;
    int _slowest = _chance.Between(1, 12);
    int _next;
};

bool IsSlow(int32_t seed) {
    return seed % 4 == 0;
}

void SetSlowTime(LevelGame& game, bool isSlow) {
    SlowTimeModule& slowTime = game.Manager().slowTimeModule;
    isSlow ? slowTime.QueueBeginSlowTime() : slowTime.EndSlowTime();
}

struct RandomRounds : testing::Test {
    int32_t first = 1;
    int32_t last = 300;
    Scene scene;
    LevelGame game{scene};

    void SetUp() override {
        if (const char* range = std::getenv("WARREN_RANDOM_ROUNDS"))
            ASSERT_EQ(std::sscanf(range, "%d-%d", &first, &last), 2)
                << "WARREN_RANDOM_ROUNDS must have the form FIRST-LAST";
        game.Manager().replayModule.checksStates = true;
    }

    bool HasEnded() { return game.Manager().gameState->HasEnded(); }

    void Play(int32_t seed) {
        Player player(seed);
        RoundFaults faults(game);
        while (!HasEnded() && game.Environment().gameplayTick < TicksOfRound + TicksWithoutKeys &&
               faults.First().empty()) {
            if (game.Environment().gameplayTick < TicksOfRound)
                player.BeforeTick(game);
            game.Tick();
            faults.Look();
        }
        EXPECT_EQ(faults.First(), "");
    }

    // A player who keeps pressing keys must be able to take a step, if only against a wall. The only exception is a
    // rabbit that ice freezes again whenever fire has thawed it.
    void ExpectThatPlayerIsFree() {
        bool isFree = false;
        const Subscription steps = game.Environment().movementSystem->onMoveOperationDidStart.Add(
            [&isFree](LevelEntity& entity, MoveOperation& step) {
                isFree |= step.mover == &entity && entity.environment->localPlayer == &entity;
            });
        for (int i = 0; i < Patience && !isFree && !HasEnded(); ++i) {
            game.Move(static_cast<Direction>(1 + i / 8 % 4));
            game.Tick();
        }
        const bool isFrozen = FreezableComponentExtensions::IsAnimationFrozen(game.Environment().localPlayer);
        EXPECT_TRUE(isFree || isFrozen || HasEnded()) << "the player must still be able to move the rabbit";
    }

    // Replays the round in a new game, where no other level was played before. The result must be the same.
    void ExpectSameAgain(const std::shared_ptr<Level>& level, bool isSlow) {
        const Replay replay = game.Manager().replayModule.FinishRecording();
        Scene elsewhere;
        LevelGame again(elsewhere);
        SetSlowTime(again, isSlow);
        std::string fault;
        again.Manager().replayModule.checksStates = true;
        again.Manager().replayModule.onFail.AddForever([&fault](const std::string& message) { fault = message; });
        ASSERT_FALSE(again.Load(level, {.replay = &replay}));
        while (again.Environment().gameplayTick < replay.LastGameplayTick() && fault.empty())
            again.Tick();
        EXPECT_EQ(fault, "");
        EXPECT_EQ(again.Manager().gameState->roundResult.endResult, game.Manager().gameState->roundResult.endResult);
        EXPECT_EQ(again.StateHash(), game.StateHash());
    }
};

TEST_F(RandomRounds, HaveNoFaultsAndCanBeReplayed) {
    for (int32_t seed = first; seed <= last; ++seed) {
        SCOPED_TRACE("level " + std::to_string(seed));
        Console::Write(Console::Severity::Info, "level " + std::to_string(seed));
        const std::shared_ptr<Level> level = RandomLevel(*game.Environment().entityPool, seed).Make();
        SetSlowTime(game, IsSlow(seed));
        ASSERT_FALSE(game.Load(level, {.randomSeed = seed}));
        Play(seed);
        ExpectThatPlayerIsFree();
        ExpectSameAgain(level, IsSlow(seed));
    }
}

} // namespace
} // namespace warren
