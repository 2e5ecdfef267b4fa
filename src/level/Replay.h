#pragma once

#include "core/Direction.h"
#include "engine/RecordFwd.h"
#include "level/RoundResult.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// A player's moves in one round. Playing them back from the same seed leads to the same states.
struct Replay {
    struct Input {
        Direction direction = Direction::None;
        int32_t tick = 0;
        int32_t stateHash = 0; // hash of the level when the move was queued

        std::string Description() const;
    };

    // The hash of the level at some tick. Playback compares hashes to detect that the round runs differently than
    // before.
    struct StateHash {
        int32_t tick = 0;
        int32_t stateHash = 0;

        std::string Description() const;
    };

    int32_t randomSeed = 0;
    std::vector<Input> inputs;
    std::vector<StateHash> stateHashes;
    std::optional<int32_t> lastGameplayTick; // missing in older replays, so use LastGameplayTick()
    std::optional<EndResult> endResult;

    bool IsEmpty() const { return inputs.empty(); }

    void RecordInput(Direction direction, int32_t tick, int32_t stateHash) {
        inputs.push_back({direction, tick, stateHash});
    }
    void RecordStateHash(int32_t tick, int32_t stateHash) { stateHashes.push_back({tick, stateHash}); }

    int32_t FirstInputTick() const { return inputs.empty() ? 0 : inputs.front().tick; }
    int32_t LastInputTick() const { return inputs.empty() ? 0 : inputs.back().tick; }
    int32_t LastGameplayTick() const;

    // What was recorded at this tick (the last entry if there are several); null if there is nothing.
    const Input* GetReplayInput(int32_t tick) const;
    const StateHash* GetStateHash(int32_t tick) const;

    // The tick of the first input after `tick`. Empty if there is none, or if `tick` itself has no input.
    std::optional<int32_t> NextTickAfter(int32_t tick) const;

    std::string ToString() const;

private:
    // The sorted ticks of a list, each with its position there. Playback searches the list in each tick, so this must
    // be fast.
    struct TickIndex {
        std::vector<std::pair<int32_t, size_t>> places;
        size_t listSize = 0;

        template<class Item> void Update(const std::vector<Item>& list);
        template<class Item> const Item* Find(const std::vector<Item>& list, int32_t tick);
    };

    mutable TickIndex _inputIndex;
    mutable TickIndex _stateHashIndex;
};

template<> Record<Replay::Input> Describe();
template<> Record<Replay::StateHash> Describe();
template<> Record<Replay> Describe();

} // namespace warren
