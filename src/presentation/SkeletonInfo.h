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

// Names of animations consist of words joined by underscores. They may end with a direction, and with the number of a
// variation: "run_south", "idle_long_2", "idle_east_1".
namespace SkeletonInfo {

// The names of all animations, with directions and numbers removed: "run" for "run_south".
std::set<std::string> BaseAnimationNames(const RigData& rig);

// The numbered variations of an animation, or the animation itself if it has none; empty if it doesn't exist. For the
// direction West, uses the animations for East.
std::vector<std::string> AnimationVariationNames(const RigData& rig, std::string_view name, Direction direction);

// Picks a random variation of an animation; null if it doesn't exist. Falls back to the animation without a direction.
const RigAnimation* RandomAnimationVariation(const RigData& rig, std::string_view name, Direction direction,
                                             Random& random);

} // namespace SkeletonInfo

// Plays a random idle animation once on the first track, occasionally one of the long ones. Used for figures outside
// levels. To go on, call it again in `onComplete`. Null if the figure has no idle animation.
std::shared_ptr<TrackEntry> PlayIdleAnimation(AnimationState& state, const RigData& rig, Direction direction,
                                              Random& random, std::function<void()> onComplete = {});

} // namespace warren
