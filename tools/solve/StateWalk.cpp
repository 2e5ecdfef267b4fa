/*
 * Plays steps with few restarts, by walking the rabbit from where the last step ended to a resting
 * state that still has steps left. The path follows ways that the map already knows, and the state
 * after each move is compared with the expected node. If no path is found nearby or a state
 * differs, the round is played again from the start. The steps must be sorted by base.
 */
#include "StateWalk.h"

#include "play/MoveList.h"

#include <algorithm>
#include <new>
#include <ranges>

namespace warren {

namespace {

bool IsAtRest(const Outcome& outcome) {
    return outcome.endResult == EndResult::None && !outcome.isStuck && !outcome.isRestless && outcome.isTimeless;
}

} // namespace

StateWalk::StateWalk(RoundPlayer& player, StateMap& map, std::span<const StateStep> steps, int mostRests)
    : _player(player), _map(map), _steps(steps), _mostRests(mostRests) {
    // Going backwards leaves the lowest index for each base: the bases 4, 4, 7 give 0 for base 4
    // and 2 for base 7.
    for (size_t i = steps.size(); i-- > 0;)
        _next[steps[i].base] = i;
}

void StateWalk::Play(Outcome* results) {
    for (const StateStep& step : _steps) {
        while (HasStepLeft(step.base)) {
            if (!WalkToNearest()) {
                _player.Play(_map.MovesTo(step.base));
                _here = step.base;
            }
            // The walk may have ended at another base than that of the outer loop, so the outcome
            // goes to the slot of the step really played.
            const size_t next = _next[_here]++;
            new (results + next) Outcome(Try(_steps[next]));
        }
    }
}

bool StateWalk::HasStepLeft(uint32_t base) const {
    const auto next = _next.find(base);
    return next != _next.end() && next->second < _steps.size() && _steps[next->second].base == base;
}

bool StateWalk::WalkToNearest() {
    constexpr size_t MostVisits = 150;
    if (_here == Nowhere)
        return false;
    _visits.assign(1, {_here, 0, 0});
    for (size_t i = 0; i < _visits.size() && _visits.size() < MostVisits; ++i) {
        const uint32_t node = _visits[i].node;
        if (HasStepLeft(node))
            return Follow(i);
        for (size_t move = 0; move < DirectionCount; ++move) {
            const uint32_t next = _map[node].ways[move];
            if (next != Nowhere && !_map[next].isRestless &&
                std::ranges::find(_visits, next, &Visit::node) == _visits.end())
                _visits.push_back({next, static_cast<uint32_t>(i), MoveList::Letters[move]});
        }
    }
    return false;
}

bool StateWalk::Follow(size_t visit) {
    std::vector<Visit> way;
    // Collects the path from its end, so the target is at the front and the moves are played in
    // reverse order.
    for (; visit != 0; visit = _visits[visit].from)
        way.push_back(_visits[visit]);
    for (const Visit& step : way | std::views::reverse) {
        if (_map.Find(_player.GoOn({step.move}, _mostRests)) != step.node)
            return false;
    }
    if (!way.empty())
        _here = way.front().node;
    return true;
}

Outcome StateWalk::Try(const StateStep& step) {
    // The rabbit already stands at step.base, so only the moves from there on are played.
    const std::string moves = _map.MovesTo(step.from, step.base) + MoveList::Letters[step.move];
    const Outcome outcome =
        moves.back() == '.' ? _player.GoOn(moves, MostRests, _map.StateOf(step.from)) : _player.GoOn(moves, _mostRests);
    // Nowhere, after a loss or while something moves, makes the next walk fail and so forces a
    // restart.
    _here = Arrive(outcome);
    _map[step.from].ways[step.move] = _here;
    // Also tries the opposite move, because it often leads from a new state back to a known one.
    if (_here == Nowhere && IsAtRest(outcome) && step.move < DirectionCount)
        _here = Arrive(_player.GoOn({MoveList::Letters[(step.move + 2) % DirectionCount]}, _mostRests));
    return outcome;
}

uint32_t StateWalk::Arrive(const Outcome& outcome) const {
    return IsAtRest(outcome) ? _map.Find(outcome) : Nowhere;
}

} // namespace warren
