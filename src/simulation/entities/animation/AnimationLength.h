#pragma once

#include "engine/AnimationSet.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>

namespace warren {

// How long an animation lasts and what happens in it, in gameplay ticks. Templates say it, since it can decide a round;
// pictures are fitted to it.
struct AnimationLength {
    int32_t ticks = 0;
    OrderedMap<int32_t> events; // by name, the tick at which each happens
};

template<> Record<AnimationLength> Describe();

std::vector<Animation> ToAnimations(const OrderedMap<AnimationLength>& lengths);

} // namespace warren
