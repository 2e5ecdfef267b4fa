#pragma once

#include "engine/AnimationState.h"
#include "engine/rig/RigData.h"

namespace warren {

// The animations of a character that isn't part of a level, for example in a menu.
struct RigPlay {
    AnimationSet animations;
    AnimationState state;

    explicit RigPlay(const RigData& rig) : animations(rig.Timing()), state(animations) {}
};

} // namespace warren
