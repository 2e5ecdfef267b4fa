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

// Where a list of moves leads.
struct Outcome {
    static constexpr int GoldCount = ZBPGameState::GoldCount;
    static constexpr uint64_t Found = 1;

    EndResult endResult = EndResult::None;
    bool isStuck = false;    // the rabbit lives but takes no more moves
    bool isRestless = false; // something goes on moving, so waiting makes a difference
    bool isMoving = false;   // something has another place already
    bool isTimeless = false; // nothing in the level counts on unseen, as turrets and other characters do
    int rests = 0;           // that were needed until everything stood still

    // Equal where the same moves lead on to the same.
    uint64_t place = 0;                        // of everything but the gold, which changes nothing for the rest
    std::array<uint64_t, GoldCount> gold = {}; // of each: 0 while it is in a box, and when it is lost
    uint64_t things = 0;                       // of everything but the rabbit and the gold
    int elapsed = 0; // ticks of fuses that burn, while nothing else happens: who has more time left can wait

    uint64_t State() const;
    bool HasAllGold() const { return std::ranges::count(gold, Found) == GoldCount; }
};

// After each move of whoever takes his time: three seconds.
inline constexpr int FewestRests = 6;

// Plays rounds of one level from its start. Rounds can't be taken back or copied, but a tick is cheap.
class RoundPlayer {
public:
    // Throws std::invalid_argument for a level that can't be played.
    explicit RoundPlayer(const std::shared_ptr<Level>& level);

    // Of moves as in MoveList.h. Rests up to so many times after them, until everything stands still, or until the
    // state is another one than that.
    Outcome Play(const std::string& moves, int mostRests = 0, std::optional<uint64_t> boring = {});

    // The same without beginning anew: from where the last one has led to.
    Outcome GoOn(const std::string& moves, int mostRests = 0, std::optional<uint64_t> boring = {});

    // The same round without the rests that it can do without.
    std::string Hurry(std::string moves);

    // Whether somebody wins with all gold by the same moves who rests for some seconds after each, and then until the
    // next one works again: a ferry comes back, a fuse doesn't.
    bool WinsWithRests(const std::string& moves);

    // The names of what the round changed or touched.
    std::set<std::string> ThingsUsedBy(const std::string& moves);

    // Whether somebody wins who strolls about without a plan, but sees water and enemies and keeps away from them.
    bool WinsByStrolling(int32_t seed, int steps);

    // As in MoveList.h, with the rests between them.
    std::string MovesOf(const Replay& replay);

    // As the author's round.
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
    Outcome Settle(int mostRests, std::optional<uint64_t> boring);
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
