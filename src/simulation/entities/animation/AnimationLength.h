#pragma once

#include "engine/AnimationSet.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>

namespace warren {

// How long an animation lasts and when its events happen, in gameplay ticks. The templates set these values, because
// they can decide a round. The graphics are adapted to them.
struct AnimationLength {
    int32_t ticks = 0;
    OrderedMap<int32_t> events; // the name of each event, and the tick in which it happens
};

template<> Record<AnimationLength> Describe();

std::vector<Animation> ToAnimations(const OrderedMap<AnimationLength>& lengths);

} // namespace warren
