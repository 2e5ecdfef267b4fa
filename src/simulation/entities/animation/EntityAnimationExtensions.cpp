/*
 * Plays, queues, clears and looks up animations through the skeleton component of an entity.
 * StateOf() gives the functions their access to the animation state, and its null result for an
 * entity without a skeleton becomes an empty result or no action. Tracks are passed on as the
 * number of their enum value, so the order of AnimationTrack matters.
 */
#include "simulation/entities/animation/EntityAnimationExtensions.h"

#include "core/Logger.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

namespace warren::EntityAnimationExtensions {

namespace {

// The entity is const, but the state can still be changed, because const doesn't extend to what
// the component pointer points to.
AnimationState* StateOf(const LevelEntity& entity) {
    return entity.skeletonAnimationComponent ? &entity.skeletonAnimationComponent->State() : nullptr;
}

// Returns the entry unchanged, so that callers can wrap their result in it. A null entry is taken
// as a missing animation.
std::shared_ptr<TrackEntry> ReportIfMissing(const LevelEntity& entity, std::string_view name,
                                            std::shared_ptr<TrackEntry> entry) {
    if (!entry)
        LogError(entity, "Missing animation on " + entity.entityName + ": " + std::string(name));
    return entry;
}

} // namespace

std::shared_ptr<TrackEntry> SetSkeletonAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                                 bool isLooping, Direction direction) {
    AnimationState* state = StateOf(entity);
    // A missing skeleton isn't an error and isn't logged, unlike a missing animation on an
    // existing skeleton.
    if (!state)
        return nullptr;
    if (direction != Direction::None)
        entity.skeletonAnimationComponent->direction = direction;
    return ReportIfMissing(entity, name, state->SetAnimation(static_cast<int>(track), name, isLooping));
}

std::shared_ptr<TrackEntry> AddAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                         bool isLooping, float delay) {
    AnimationState* state = StateOf(entity);
    if (!state)
        return nullptr;
    entity.skeletonAnimationComponent->Wake();
    return ReportIfMissing(entity, name, state->AddAnimation(static_cast<int>(track), name, isLooping, delay));
}

// Affects a single track: clearing Burn leaves Primary as it is. ResetSkeleton() clears them all.
void ClearAnimation(const LevelEntity& entity, AnimationTrack track) {
    if (AnimationState* state = StateOf(entity))
        state->ClearTrack(static_cast<int>(track));
}

void ResetSkeleton(const LevelEntity& entity) {
    if (AnimationState* state = StateOf(entity))
        state->ClearTracks();
}

bool HasSkeleton(const LevelEntity& entity) {
    return entity.skeletonAnimationComponent != nullptr;
}

int AnimationDurationInTicks(const LevelEntity& entity, std::string_view name) {
    // This check covers both the skeleton and the name, so neither pointer in the next line can be
    // null.
    if (HasAnimationName(entity, name))
        return entity.skeletonAnimationComponent->FindAnimation(name)->ticks;
    LogError(entity, "Cannot get duration for missing animation: " + std::string(name) + " on " + entity.entityName);
    return 0;
}

// The views refer to the names in the component's `animations`, so they must not outlive that map
// or its entries.
std::vector<std::string_view> AnimationNames(const LevelEntity& entity) {
    std::vector<std::string_view> names;
    if (HasSkeleton(entity)) {
        for (const auto& [name, length] : entity.skeletonAnimationComponent->animations)
            names.emplace_back(name);
    }
    return names;
}

bool HasAnimationName(const LevelEntity& entity, std::string_view name) {
    return entity.skeletonAnimationComponent && entity.skeletonAnimationComponent->FindAnimation(name);
}

std::shared_ptr<TrackEntry> CurrentTrackEntry(const LevelEntity& entity, AnimationTrack track) {
    const AnimationState* state = StateOf(entity);
    return state ? state->Current(static_cast<int>(track)) : nullptr;
}

std::string_view CurrentAnimationName(const LevelEntity& entity, AnimationTrack track) {
    const auto entry = CurrentTrackEntry(entity, track);
    // The view doesn't own its text, and `entry` is released on return. Copy the name if it must
    // outlast the animation on the track.
    return entry ? std::string_view(entry->Name()) : std::string_view();
}

} // namespace warren::EntityAnimationExtensions
