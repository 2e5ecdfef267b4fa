#pragma once

#include "core/Direction.h"
#include "engine/Reproducible.h"
#include "engine/rig/RigData.h"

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

} // namespace warren
