/*
 * Answers questions about a recorded round: what happened at a tick, when the next input follows,
 * and when play ends. Recording only appends to the lists; the first lookup after that rebuilds a
 * sorted index, which later lookups search in logarithmic time. Lookups change this index even in
 * a const replay, so threads must not share a replay without a lock.
 */
#include "level/Replay.h"

#include "core/StringExtensions.h"
#include "engine/Record.h"

#include <algorithm>

namespace warren {

namespace {

constexpr int32_t TicksAfterLastInput = 120;

// The last tick of the longest possible round, which takes a day and a half. Replays are untrusted, and the server
// plays them to the end.
constexpr int32_t LastTickOfAll = 1 << 22;

} // namespace

std::string Replay::Input::Description() const {
    return "[" + std::to_string(tick) + " - " + std::string(NameOf(direction)) + " - " + std::to_string(stateHash) +
           "]";
}

std::string Replay::StateHash::Description() const {
    return "[" + std::to_string(tick) + " - " + std::to_string(stateHash) + "]";
}

int32_t Replay::LastGameplayTick() const {
    // The last input is capped before the addition, which could otherwise overflow. A last input
    // at tick 1000 gives 1120, and a replay without inputs gives 120. The second cap also covers a
    // stored tick.
    const int32_t tick = lastGameplayTick.value_or(std::min(LastInputTick(), LastTickOfAll) + TicksAfterLastInput);
    return std::min(tick, LastTickOfAll);
}

template<class Item> void Replay::TickIndex::Update(const std::vector<Item>& list) {
    // Only a change in length triggers a rebuild, so entries must not be edited or swapped in
    // place after a lookup.
    if (listSize == list.size())
        return;

    places.clear();
    for (size_t i = 0; i < list.size(); ++i)
        places.emplace_back(list[i].tick, i);
    // Pairs are ordered by tick, then by position, so the latest entry of a tick comes last among
    // its equals.
    std::ranges::sort(places);

    // Keeps only the last entry of each tick.
    size_t count = 0;
    // Ticks 5, 5, 8 at positions 0, 1, 2 become (5, 1), (8, 2): the second 5 overwrites the first.
    for (const auto& place : places) {
        if (count > 0 && places[count - 1].first == place.first)
            --count;
        places[count++] = place;
    }
    places.resize(count);
    listSize = list.size();
}

// The result points into the list itself, and may dangle once the list grows.
template<class Item> const Item* Replay::TickIndex::Find(const std::vector<Item>& list, int32_t tick) {
    Update(list);
    const auto place = std::ranges::lower_bound(places, tick, {}, &std::pair<int32_t, size_t>::first);
    return place != places.end() && place->first == tick ? &list[place->second] : nullptr;
}

const Replay::Input* Replay::GetReplayInput(int32_t tick) const {
    return _inputIndex.Find(inputs, tick);
}

const Replay::StateHash* Replay::GetStateHash(int32_t tick) const {
    return _stateHashIndex.Find(stateHashes, tick);
}

std::optional<int32_t> Replay::NextTickAfter(int32_t tick) const {
    // This lookup also brings the index up to date, so it has to come before `places` is used.
    if (!GetReplayInput(tick))
        return {};
    const auto& places = _inputIndex.places;
    const auto next = std::ranges::upper_bound(places, tick, {}, &std::pair<int32_t, size_t>::first);
    return next == places.end() ? std::nullopt : std::optional(next->first);
}

std::string Replay::ToString() const {
    using StringExtensions::Bracketed;
    return Bracketed(endResult ? NameOf(*endResult) : "-") +
           Bracketed("First Input: " + std::to_string(FirstInputTick())) +
           Bracketed("Last Input: " + std::to_string(LastInputTick())) +
           Bracketed("Last Gameplay: " + std::to_string(LastGameplayTick()));
}

template<> Record<Replay::Input> Describe() {
    return {
        {"direction", &Replay::Input::direction},
        {"tick", &Replay::Input::tick},
        {"stateHash", &Replay::Input::stateHash},
    };
}

template<> Record<Replay::StateHash> Describe() {
    return {
        {"tick", &Replay::StateHash::tick},
        {"stateHash", &Replay::StateHash::stateHash},
    };
}

template<> Record<Replay> Describe() {
    return {
        {"randomSeed", &Replay::randomSeed},   {"inputs", &Replay::inputs},
        {"stateHashes", &Replay::stateHashes}, {"lastGameplayTick", &Replay::lastGameplayTick},
        {"endResult", &Replay::endResult},
    };
}

} // namespace warren
