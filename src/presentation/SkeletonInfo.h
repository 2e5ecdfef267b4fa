#pragma once

#include "core/Direction.h"
#include "engine/AnimationState.h"
#include "engine/Reproducible.h"
#include "engine/rig/RigData.h"

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// How animations are named: words joined by underscores. A direction word ends the name of an animation that shows one
// direction, and a number that of a variation: "run_south", "idle_long_2", "idle_east_1".
namespace SkeletonInfo {

// The names of all animations, without the words for directions and numbers.
std::set<std::string> BaseAnimationNames(const RigData& rig);

// The numbered variations of a name, or else that very name; empty when there is none. West has those of East.
std::vector<std::string> AnimationVariationNames(const RigData& rig, std::string_view name, Direction direction);

// One of those variations; null when there is none. A figure without animations for the direction plays those without.
const RigAnimation* RandomAnimationVariation(const RigData& rig, std::string_view name, Direction direction,
                                             Random& random);

} // namespace SkeletonInfo

// One round of idling on the first track, sometimes a long one, for a figure that stands in no level. Whoever wants it
// to go on plays it again at the end. Null when the figure can't idle.
std::shared_ptr<TrackEntry> PlayIdleAnimation(AnimationState& state, const RigData& rig, Direction direction,
                                              Random& random, std::function<void()> onComplete = {});

} // namespace warren
