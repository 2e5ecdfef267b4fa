#pragma once

#include "core/SharedRandom.h"

#include <utility>

namespace warren {

// While it is there, SharedRandom draws the same for the same seed; then it goes on as if nothing had been.
//
// What grows on the land of a level is drawn so, by the level's hash: it stays where it was when a round begins again.
class SeededRandomScope {
public:
    explicit SeededRandomScope(int32_t seed) : _others(std::exchange(SharedRandom::Generator(), Random(seed))) {}
    SeededRandomScope(const SeededRandomScope&) = delete;
    SeededRandomScope& operator=(const SeededRandomScope&) = delete;
    ~SeededRandomScope() { SharedRandom::Generator() = _others; }

private:
    const Random _others;
};

// Each land has its own choice of all that could grow there.
template<class List> void KeepSome(List& list, size_t count) {
    while (list.size() > count)
        list.erase(list.begin() + SharedRandom::Generator().Next(static_cast<int>(list.size())));
}

} // namespace warren
