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

// The timing of a character's animations as they are drawn, in ticks. How long an action takes in the simulation is
// defined by the entities' templates instead.
namespace warren::SkeletonAnimationExtensions {

// Empty if there is no such animation.
std::optional<int> DurationInTicks(const RigData& rig, std::string_view animation);

// Skips animations that the rig doesn't have.
std::map<std::string, int> DurationInTicksByAnimationName(const RigData& rig, std::span<const std::string> animations);

// The events with this name, or all events if no name is given. If several are in the same tick, the last one counts.
std::map<int, AnimationEvent> EventByTick(const RigData& rig, std::string_view animation, std::string_view event = {});

// The positions to which the animation moves a bone, in tiles, relative to the set-up pose. They are multiplied by the
// root bone's scale. Empty if the animation doesn't move the bone.
std::map<int, Vector2> PositionByTick(const RigData& rig, std::string_view animation, std::string_view bone);

} // namespace warren::SkeletonAnimationExtensions

namespace warren::AnimationStateExtensions {

// Plays the animation once, and calls `completion` when it ends. Null if there is no such animation.
std::shared_ptr<TrackEntry> SetAnimation(AnimationState& state, int track, std::string_view name,
                                         std::function<void()> completion);

} // namespace warren::AnimationStateExtensions
