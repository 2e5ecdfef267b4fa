#pragma once

#include "StateMap.h"

#include <span>

namespace warren {

// After a move, until everything stands still.
inline constexpr int MostRests = 16;

// Plays many steps. A round from the start for each of them would take long, so the rabbit goes on from where it is, to
// the nearest state with a step left, as far as the map shows a way where everything rests.
class StateWalk {
public:
    // Those with the same base stand side by side. The map is a copy that nobody else looks at.
    StateWalk(RoundPlayer& player, StateMap& map, std::span<const StateStep> steps, int mostRests);

    // One for each step, into memory without any yet.
    void Play(Outcome* results);

private:
    struct Visit {
        uint32_t node;
        uint32_t from; // among the visits
        char move;
    };

    bool HasStepLeft(uint32_t base) const;
    bool WalkToNearest();
    bool Follow(size_t visit);
    Outcome Try(const StateStep& step);
    uint32_t Arrive(const Outcome& outcome) const;

    RoundPlayer& _player;
    StateMap& _map;
    std::span<const StateStep> _steps;
    const int _mostRests;
    std::unordered_map<uint32_t, size_t> _next; // of the steps from each base
    std::vector<Visit> _visits;
    uint32_t _here = Nowhere;
};

} // namespace warren
