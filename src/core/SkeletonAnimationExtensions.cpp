/*
 * Converts the times in a rig's animations from seconds to simulation ticks, and attaches a
 * callback to an animation that is played. The conversions all go through `TickAt`, so a duration,
 * an event and a position at the same time get the same tick. An unknown animation gives an empty
 * or null result instead of an error.
 */
#include "core/SkeletonAnimationExtensions.h"

#include "core/FloatExtensions.h"
#include "engine/MainLoop.h"

#include <utility>

namespace warren::SkeletonAnimationExtensions {

namespace {

int TickAt(float seconds) {
    // Rounds to the nearest tick, so that a time slightly below a tick through float error still
    // belongs to it. If a tick took 0.02 seconds, 0.49 seconds would be 24.5 ticks, and 0.5
    // seconds tick 25.
    return FloatExtensions::RoundToInt(seconds / MainLoop::FixedDelta);
}

} // namespace

std::optional<int> DurationInTicks(const RigData& rig, std::string_view animation) {
    const RigAnimation* found = rig.FindAnimation(animation);
    return found ? std::optional(TickAt(found->duration)) : std::nullopt;
}

std::map<std::string, int> DurationInTicksByAnimationName(const RigData& rig, std::span<const std::string> animations) {
    std::map<std::string, int> durations;
    for (const std::string& animation : animations) {
        if (const auto duration = DurationInTicks(rig, animation))
            durations[animation] = *duration;
    }
    return durations;
}

std::map<int, AnimationEvent> EventByTick(const RigData& rig, std::string_view animation, std::string_view event) {
    const AnimationSet timing(rig.Timing());
    std::map<int, AnimationEvent> events;
    if (const Animation* found = timing.Find(animation)) {
        for (const AnimationEvent& key : found->events) {
            if (event.empty() || key.name == event)
                events[TickAt(key.time)] = key;
        }
    }
    return events;
}

std::map<int, Vector2> PositionByTick(const RigData& rig, std::string_view animation, std::string_view bone) {
    std::map<int, Vector2> positions;
    const RigAnimation* found = rig.FindAnimation(animation);
    const int index = rig.FindBoneIndex(bone);
    if (!found || index < 0)
        return positions;

    // Must stay below the check above: a bone that was found means that the rig has a first one.
    Vector2 size = rig.bones.front().scale;
    for (const RigBoneTimeline& timeline : found->bones) {
        if (timeline.bone == index) {
            for (const RigKey& key : timeline.move)
                positions[TickAt(key.time)] = key.value;
        }
        // Only the first size key of the root bone is used. A set-up scale of 0.5 and a key of 2
        // give 1.
        if (timeline.bone == 0 && !timeline.size.empty())
            size = {size.x * timeline.size.front().value.x, size.y * timeline.size.front().value.y};
    }
    // Scales after the loop, because the root's timeline may come after that of the bone.
    for (auto& [tick, position] : positions)
        position = {position.x * size.x, position.y * size.y};
    return positions;
}

} // namespace warren::SkeletonAnimationExtensions

namespace warren::AnimationStateExtensions {

std::shared_ptr<TrackEntry> SetAnimation(AnimationState& state, int track, std::string_view name,
                                         std::function<void()> completion) {
    auto entry = state.SetAnimation(track, name);
    // An empty `completion` is not attached, because calling an empty std::function throws.
    if (entry && completion)
        entry->onComplete.AddForever([completion = std::move(completion)](TrackEntry&) { completion(); });
    return entry;
}

} // namespace warren::AnimationStateExtensions
