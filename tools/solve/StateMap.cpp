/*
 * Keeps the states found by a search as a tree, in which following the parents back gives the
 * moves to a node. Coins are stored apart from the rest of the state, as indexes into a list of
 * places for each coin. So a move that was played once can be reused for nodes that differ only in
 * their coins: Remember() records it, and Foresee() rebuilds the outcome.
 */
#include "StateMap.h"

#include "play/MoveList.h"

#include <algorithm>
#include <ranges>

namespace warren {

namespace {

// Both values must match the first two entries of _coinPlaces. Remember() also relies on all other
// places having greater indexes.
constexpr uint16_t GoneCoin = 0; // index in CoinPlaces for a coin that is lost or still in a box
constexpr uint16_t FoundCoin = 1;

} // namespace

uint32_t StateMap::Find(const Outcome& outcome) const {
    const auto known = _nodeByState.find(outcome.State());
    return known == _nodeByState.end() ? Nowhere : known->second;
}

uint32_t StateMap::FindOrAdd(const StateStep& step, const Outcome& outcome) {
    const auto [known, isNew] = _nodeByState.emplace(outcome.State(), static_cast<uint32_t>(_nodes.size()));
    // A known state that is reached with fewer elapsed ticks gets another node, and lookups then
    // lead to that one. If 90 ticks are known, 40 adds a node, while 120 returns the old one.
    const bool hasMoreTime = !isNew && outcome.elapsed < _nodes[known->second].elapsed;
    if (hasMoreTime)
        known->second = static_cast<uint32_t>(_nodes.size());
    if (isNew || hasMoreTime)
        _nodes.push_back({.parent = step.from,
                          .move = MoveList::Letters[step.move],
                          .rests = static_cast<uint8_t>(outcome.rests),
                          .isRestless = outcome.isRestless,
                          .isExact = outcome.isTimeless && !outcome.isMoving,
                          .elapsed = static_cast<uint16_t>(outcome.elapsed),
                          .coins = CoinsOf(outcome),
                          .place = outcome.place});
    return known->second;
}

uint64_t StateMap::StateOf(uint32_t node) const {
    Outcome outcome = {.place = _nodes[node].place};
    for (size_t i = 0; i < outcome.gold.size(); ++i)
        outcome.gold[i] = _coinPlaces[i][_nodes[node].coins[i]];
    return outcome.State();
}

uint32_t StateMap::BaseOf(uint32_t node) const {
    while (node != 0 && _nodes[node].isRestless)
        node = _nodes[node].parent;
    return node;
}

std::string StateMap::MovesTo(uint32_t node, uint32_t from) const {
    std::string moves;
    // Builds the text backwards: a move X with two rests is added as "..X" and reversed to "X..".
    // The loop only ends if from is the node itself or one of its ancestors.
    for (; node != from; node = _nodes[node].parent)
        moves += std::string(_nodes[node].rests, '.') + _nodes[node].move;
    std::ranges::reverse(moves);
    return moves;
}

std::string StateMap::MovesOf(const StateStep& step) const {
    return MovesTo(step.from) + MoveList::Letters[step.move];
}

std::optional<Outcome> StateMap::Foresee(const StateStep& step) const {
    const StateNode& node = _nodes[step.from];
    const auto known = _passages.find(node.place + node.elapsed);
    if (known == _passages.end() || !node.isExact || !known->second[step.move].isKnown)
        return {};
    const Passage& passage = known->second[step.move];
    Outcome outcome = passage.outcome;
    for (size_t i = 0; i < node.coins.size(); ++i) {
        uint16_t coin = node.coins[i];
        // A coin at the remembered place changes as it did then, and a found or gone coin stays
        // so. For a coin at another place, say 7 instead of 5, the remembered result proves
        // nothing, so the step must be played.
        if (coin == passage.before[i])
            coin = passage.after[i];
        else if (coin != FoundCoin && coin != GoneCoin)
            return {};
        outcome.gold[i] = _coinPlaces[i][coin];
    }
    return outcome;
}

void StateMap::Remember(const StateStep& step, const Outcome& outcome) {
    const StateNode& node = _nodes[step.from];
    if (!node.isExact || step.move >= DirectionCount)
        return;
    Passage& passage = _passages[node.place + node.elapsed][step.move];
    const CoinPlaces after = CoinsOf(outcome);
    for (size_t i = 0; i < after.size(); ++i) {
        // A coin that is already found or gone tells nothing new, so the entry from an earlier
        // round is kept.
        if (passage.isKnown && node.coins[i] <= FoundCoin)
            continue;
        passage.before[i] = node.coins[i];
        passage.after[i] = after[i];
    }
    passage.outcome = outcome;
    passage.isKnown = true;
}

size_t StateMap::CountTraps() {
    const auto canLeave = [this](uint32_t node) { return node != Nowhere && _nodes[node].canLeave; };
    for (bool hasChanged = true; hasChanged;) {
        hasChanged = false;
        // A new node has a higher index than its parent, so one backward pass covers a whole
        // chain. Ways to earlier nodes can need further passes.
        for (StateNode& node : _nodes | std::views::reverse) {
            if (!node.canLeave && std::ranges::any_of(node.ways, canLeave))
                hasChanged = node.canLeave = true;
        }
    }
    return static_cast<size_t>(std::ranges::count(_nodes, false, &StateNode::canLeave));
}

CoinPlaces StateMap::CoinsOf(const Outcome& outcome) {
    CoinPlaces coins;
    for (size_t i = 0; i < coins.size(); ++i) {
        std::vector<uint64_t>& places = _coinPlaces[i];
        const auto place = std::ranges::find(places, outcome.gold[i]);
        // An unseen place gets the next free index, beginning with 2 after the two fixed entries.
        coins[i] = static_cast<uint16_t>(place - places.begin());
        if (place == places.end())
            places.push_back(outcome.gold[i]);
    }
    return coins;
}

} // namespace warren
