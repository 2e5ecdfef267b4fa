#pragma once

#include "core/SharedRandom.h"

#include <utility>

namespace warren {

// Seeds SharedRandom, so that it returns the same numbers each time. The destructor restores its previous state.
//
// Decorations of a level are placed with the level's hash as seed, so that they don't move when a round restarts.
class SeededRandomScope {
public:
    explicit SeededRandomScope(int32_t seed) : _others(std::exchange(SharedRandom::Generator(), Random(seed))) {}
    SeededRandomScope(const SeededRandomScope&) = delete;
    SeededRandomScope& operator=(const SeededRandomScope&) = delete;
    ~SeededRandomScope() { SharedRandom::Generator() = _others; }

private:
    const Random _others;
};

// Removes random elements until `count` are left, so that levels differ in their decorations.
template<class List> void KeepSome(List& list, size_t count) {
    while (list.size() > count)
        list.erase(list.begin() + SharedRandom::Generator().Next(static_cast<int>(list.size())));
}

} // namespace warren
