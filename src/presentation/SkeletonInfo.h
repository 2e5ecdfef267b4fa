#pragma once

#include "core/Direction.h"
#include "engine/AnimationState.h"
#include "engine/Reproducible.h"
#include "engine/rig/RigData.h"

#include <functional>
#include <memory>
#include <string_view>

namespace warren {

// How animations are named: words joined by underscores. A direction word ends the name of an animation that shows one
// direction, and a number that of a variation: "run_south", "idle_long_2", "idle_east_1".
namespace SkeletonInfo {

// One of the numbered variations of a name, or else the one of that very name; null when there is none. West has the
// animations of East, mirrored; a figure without animations for the direction plays those without.
const RigAnimation* RandomAnimationVariation(const RigData& rig, std::string_view name, Direction direction,
                                             Random& random);

} // namespace SkeletonInfo

// One round of idling on the first track, sometimes a long one, for a figure that stands in no level. Whoever wants it
// to go on plays it again at the end. Null when the figure can't idle.
std::shared_ptr<TrackEntry> PlayIdleAnimation(AnimationState& state, const RigData& rig, Direction direction,
                                              Random& random, std::function<void()> onComplete = {});

} // namespace warren
