#pragma once

#include "engine/AnimationState.h"
#include "engine/rig/RigData.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// When something happens in the animations of a figure as it is drawn, in fixed steps. How long the same takes in a
// round is up to the templates of the entities.
namespace warren::SkeletonAnimationExtensions {

// None when there is no such animation.
std::optional<int> DurationInTicks(const RigData& rig, std::string_view animation);

// Without those that the figure doesn't have.
std::map<std::string, int> DurationInTicksByAnimationName(const RigData& rig, std::span<const std::string> animations);

// Those of one name, or all. Of several in one tick the last one counts.
std::map<int, AnimationEvent> EventByTick(const RigData& rig, std::string_view animation, std::string_view event = {});

// Where the keys of the animation move a bone to from its place in the set-up pose, in tiles and in the size of the
// whole figure. Empty when they don't move it.
std::map<int, Vector2> PositionByTick(const RigData& rig, std::string_view animation, std::string_view bone);

} // namespace warren::SkeletonAnimationExtensions

namespace warren::AnimationStateExtensions {

// Plays the animation once, and calls `completion` when it completes. Null when there is no such animation.
std::shared_ptr<TrackEntry> SetAnimation(AnimationState& state, int track, std::string_view name,
                                         std::function<void()> completion);

} // namespace warren::AnimationStateExtensions
