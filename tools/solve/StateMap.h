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
inline constexpr size_t LetterCount = DirectionCount + 1; // the directions, and waiting
inline constexpr uint32_t Nowhere = UINT32_MAX;

// The position of each coin, as an index into `StateMap::_coinPlaces`.
using CoinPlaces = std::array<uint16_t, Outcome::GoldCount>;

struct StateNode {
    uint32_t parent = 0;
    char move = 0;
    uint8_t rests = 0; // half seconds waited after the move
    bool isRestless = false;
    bool isExact = false; // whether the same moves always have exactly the same results
    bool canLeave = false;
    uint16_t elapsed = 0;
    CoinPlaces coins = {};
    uint64_t place = 0;
    std::array<uint32_t, LetterCount> ways = {Nowhere, Nowhere, Nowhere, Nowhere, Nowhere}; // next node for each move
};

struct StateStep {
    uint32_t from;
    uint8_t move;
    uint32_t base = from; // latest state in which nothing moved, as returned by `StateMap::BaseOf(from)`
};

// All known states of a level, beginning with the start.
class StateMap {
public:
    size_t Size() const { return _nodes.size(); }
    StateNode& operator[](size_t node) { return _nodes[node]; }
    const StateNode& operator[](size_t node) const { return _nodes[node]; }

    uint32_t Find(const Outcome& outcome) const; // `Nowhere` if the state is unknown
    uint32_t FindOrAdd(const StateStep& step, const Outcome& outcome);
    uint64_t StateOf(uint32_t node) const;
    // Goes back from this node to the latest state in which nothing moved, which may be the node itself.
    uint32_t BaseOf(uint32_t node) const;

    // The moves from the start to this node. They begin with two waits: for the level to appear, and for the player to
    // look at it.
    std::string MovesTo(uint32_t node) const { return ".." + MovesTo(node, 0); }
    std::string MovesTo(uint32_t node, uint32_t from) const;
    std::string MovesOf(const StateStep& step) const;

    // Returns the result of a step without playing it, if the same move was already played in the same state. The
    // collected coins may differ, because coins affect nothing else. Empty if the result is unknown.
    std::optional<Outcome> Foresee(const StateStep& step) const;
    void Remember(const StateStep& step, const Outcome& outcome);

    // Number of states from which the exit can't be reached.
    size_t CountTraps();

private:
    // The known result of a move in one state.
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
