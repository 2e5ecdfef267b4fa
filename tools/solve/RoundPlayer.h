#pragma once

#include "play/LevelGame.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace warren {

// The result of a list of moves.
struct Outcome {
    static constexpr int GoldCount = ZBPGameState::GoldCount;
    static constexpr uint64_t Found = 1;

    EndResult endResult = EndResult::None;
    bool isStuck = false;    // the rabbit lives but takes no more moves
    bool isRestless = false; // something is still moving, so waiting makes a difference
    bool isMoving = false;   // like `isRestless`, but ignores countdowns such as fuses
    bool isTimeless = false; // the rabbit is alone, without turrets, so the moment of a move doesn't matter
    int rests = 0;           // half seconds waited until nothing moved any more

    // Hashes of the state. If they are equal, the same moves have the same results.
    uint64_t place = 0;                        // hash of everything but the gold, which affects nothing else
    std::array<uint64_t, GoldCount> gold = {}; // hash of each coin; 0 if the coin is in a box or lost
    uint64_t things = 0;                       // hash of everything but the rabbit and the gold
    int elapsed = 0; // ticks since the latest fuse, flame or ice began; the fewer, the more time the player has

    uint64_t State() const;
    bool HasAllGold() const { return std::ranges::count(gold, Found) == GoldCount; }
};

// How many half seconds a slow player waits after each move.
inline constexpr int FewestRests = 6;

// Plays rounds of one level, each from the start, because a state can't be copied or restored.
class RoundPlayer {
public:
    // Throws std::invalid_argument for a level that can't be played.
    explicit RoundPlayer(const std::shared_ptr<Level>& level);

    // Plays moves in the format of MoveList. Then waits up to `mostRests` half seconds until nothing moves any more,
    // or, if `stateToLeave` is given, until the state is another one.
    Outcome Play(const std::string& moves, int mostRests = 0, std::optional<uint64_t> stateToLeave = {});

    // Like Play(), but continues where the last call ended.
    Outcome GoOn(const std::string& moves, int mostRests = 0, std::optional<uint64_t> stateToLeave = {});

    // Removes the waits that the round doesn't need to win.
    std::string RemoveNeedlessWaits(std::string moves);

    // Whether `moves` also win with all gold if a slow player makes them. This player waits for at least three seconds
    // after each move, and longer if the next move isn't possible yet, for example until a ferry comes back.
    bool WinsWithRests(const std::string& moves);

    // The kinds of entities that the round changes or touches.
    std::set<std::string> ThingsUsedBy(const std::string& moves);

    // Whether the rabbit wins by walking at random, while it only avoids water and visible enemies.
    bool WinsByStrolling(int32_t seed, int steps);

    // Converts a replay to the format of MoveList, including waits.
    std::string MovesOf(const Replay& replay);

    // Plays the moves and returns them as the author's winning round.
    LevelValidation Record(const std::string& moves);

private:
    struct Glance {
        const LevelEntity* entity;
        uint64_t state;
        Vector2 center;
        std::vector<int> countdowns;
    };
    using StateById = std::map<std::string, uint64_t>;

    bool WinsWithAllGold(const std::string& moves);
    void Run(const std::string& moves, const std::function<void()>& afterTick = {});
    void RunOn(const std::string& moves, const std::function<void()>& afterTick = {});
    Outcome Settle(int mostRests, std::optional<uint64_t> stateToLeave);
    bool IsUnderFire() const;
    std::vector<Glance> Look() const;
    void Compare(const std::vector<Glance>& before, const std::vector<Glance>& after, Outcome& outcome);
    static void CompareCountdowns(const std::vector<Glance>& before, const std::vector<Glance>& after,
                                  Outcome& outcome);
    void MarkFoundGold(Outcome& outcome);
    StateById States() const;
    bool IsSafe(Direction direction) const;

    Scene _scene;
    LevelGame _game{_scene};
    bool _isStuck = false;
};

} // namespace warren
