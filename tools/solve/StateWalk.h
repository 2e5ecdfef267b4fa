#pragma once

#include "StateMap.h"

#include <span>

namespace warren {

// After a move, waits up to 16 half seconds until nothing moves any more.
inline constexpr int MostRests = 16;

// Plays many steps without starting a round for each. After a step, the rabbit walks to the nearest state from which a
// step is left to play, if the map has a path there on which nothing else moves.
class StateWalk {
public:
    // Steps with the same `base` must be next to each other. The walk changes the map, so pass a copy.
    StateWalk(RoundPlayer& player, StateMap& map, std::span<const StateStep> steps, int mostRests);

    // Constructs one result per step in `results`, which must be uninitialized memory.
    void Play(Outcome* results);

private:
    struct Visit {
        uint32_t node;
        uint32_t from; // index of the previous visit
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
    std::unordered_map<uint32_t, size_t> _next; // for each `StateStep::base`, the index of the next step to play
    std::vector<Visit> _visits;
    uint32_t _here = Nowhere;
};

} // namespace warren
