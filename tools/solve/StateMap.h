#pragma once

#include "RoundPlayer.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace warren {

inline constexpr size_t DirectionCount = 4;
inline constexpr size_t LetterCount = DirectionCount + 1; // one may also wait
inline constexpr uint32_t Nowhere = UINT32_MAX;

// Where each coin is, as numbers that the map gives out.
using CoinPlaces = std::array<uint16_t, Outcome::GoldCount>;

struct StateNode {
    uint32_t parent = 0;
    char move = 0;
    uint8_t rests = 0; // after the move
    bool isRestless = false;
    bool isExact = false; // the same moves lead on to the same, to the tick
    bool canLeave = false;
    uint16_t elapsed = 0;
    CoinPlaces coins = {};
    uint64_t place = 0;
    std::array<uint32_t, LetterCount> ways = {Nowhere, Nowhere, Nowhere, Nowhere, Nowhere}; // where the moves lead
};

struct StateStep {
    uint32_t from;
    uint8_t move;
    uint32_t base = from; // StateMap::BaseOf
};

// What is known of a level: its states, the first one first.
class StateMap {
public:
    size_t Size() const { return _nodes.size(); }
    StateNode& operator[](size_t node) { return _nodes[node]; }
    const StateNode& operator[](size_t node) const { return _nodes[node]; }

    uint32_t Find(const Outcome& outcome) const; // or Nowhere
    uint32_t FindOrAdd(const StateStep& step, const Outcome& outcome);
    uint64_t StateOf(uint32_t node) const;
    // The last one on the way there where everything rests.
    uint32_t BaseOf(uint32_t node) const;

    // From the start. A rest for the level to appear, and one for the player to look at it.
    std::string MovesTo(uint32_t node) const { return ".." + MovesTo(node, 0); }
    std::string MovesTo(uint32_t node, uint32_t from) const;
    std::string MovesOf(const StateStep& step) const;

    // A move does the same whichever coins are left, and the same to a coin whatever becomes of the others.
    std::optional<Outcome> Foresee(const StateStep& step) const;
    void Remember(const StateStep& step, const Outcome& outcome);

    // States without a way out.
    size_t CountTraps();

private:
    // What a move does in one place.
    struct Passage {
        Outcome outcome;
        CoinPlaces before = {};
        CoinPlaces after = {};
        bool isKnown = false;
    };

    CoinPlaces CoinsOf(const Outcome& outcome);

    std::vector<StateNode> _nodes;
    std::unordered_map<uint64_t, uint32_t> _nodeByState;
    std::unordered_map<uint64_t, std::array<Passage, DirectionCount>> _passages;
    std::array<std::vector<uint64_t>, Outcome::GoldCount> _coinPlaces = {
        {{0, Outcome::Found}, {0, Outcome::Found}, {0, Outcome::Found}}};
};

} // namespace warren
