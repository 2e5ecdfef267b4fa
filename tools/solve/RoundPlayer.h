#pragma once

#include "play/LevelGame.h"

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
    EndResult endResult = EndResult::None;
    int goldFound = 0;
    bool isStuck = false;    // the rabbit lives but takes no more moves
    bool isRestless = false; // something goes on moving, so waiting makes a difference
    int rests = 0;           // that were needed until everything stood still
    uint64_t state = 0;      // equal where the same moves lead on to the same
    uint64_t things = 0;     // that of everything but the rabbit and the gold
};

// Plays rounds of one level from its start. Rounds can't be taken back or copied, but a tick is cheap.
class RoundPlayer {
public:
    static constexpr int GoldCount = ZBPGameState::GoldCount;

    // Throws std::invalid_argument for a level that can't be played.
    explicit RoundPlayer(const std::shared_ptr<Level>& level);

    // Of moves as in MoveList.h. Rests up to so many times after them, until everything stands still, or until the
    // state is another one than that.
    Outcome Play(const std::string& moves, int mostRests = 0, std::optional<uint64_t> boring = {});

    // The names of what the round changed or touched.
    std::set<std::string> ThingsUsedBy(const std::string& moves);

    // Whether somebody wins who strolls about without a plan, but sees water and enemies and keeps away from them.
    bool WinsByStrolling(int32_t seed, int steps);

    // As the author's round.
    LevelValidation Record(const std::string& moves);

private:
    struct Glance {
        const LevelEntity* entity;
        uint64_t state;
        Vector2 center;
    };
    using StateById = std::map<std::string, uint64_t>;

    void Run(const std::string& moves, const std::function<void()>& afterTick = {});
    std::vector<Glance> Look() const;
    void Compare(const std::vector<Glance>& before, const std::vector<Glance>& after, Outcome& outcome) const;
    StateById States() const;
    bool IsSafe(Direction direction) const;

    Scene _scene;
    LevelGame _game{_scene};
    bool _isStuck = false;
};

} // namespace warren
