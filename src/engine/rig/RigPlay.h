#pragma once

#include "engine/AnimationState.h"
#include "engine/rig/RigData.h"

namespace warren {

// What a figure plays when nobody's round decides it.
struct RigPlay {
    AnimationSet animations;
    AnimationState state;

    explicit RigPlay(const RigData& rig) : animations(rig.Timing()), state(animations) {}
};

} // namespace warren
