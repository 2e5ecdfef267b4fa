#pragma once

#include "core/Direction.h"
#include "engine/TrackEntry.h"
#include "simulation/entities/animation/AnimationTrack.h"

#include <memory>
#include <string_view>
#include <vector>

namespace warren {

class LevelEntity;

// Functions that play animations on an entity. They accept entities without a skeleton.
//
// Animation names don't depend on the direction in which the entity faces. If a direction is
// given, the entity turns first.
namespace EntityAnimationExtensions {

// Returns null and changes nothing if there is no such animation. To react to its end or to one of its events, add a
// listener to the returned entry.
std::shared_ptr<TrackEntry> SetSkeletonAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                                 bool isLooping = false, Direction direction = Direction::None);

// Plays the animation after the one that the track is playing now. With a delay above 0, it starts after
// that many ticks instead.
std::shared_ptr<TrackEntry> AddAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                         bool isLooping = false, float delay = 0);

void ClearAnimation(const LevelEntity& entity, AnimationTrack track);
void ResetSkeleton(const LevelEntity& entity);
bool HasSkeleton(const LevelEntity& entity);

// In gameplay ticks at normal speed. Logs an error and returns 0 when the animation is missing.
int AnimationDurationInTicks(const LevelEntity& entity, std::string_view name);

std::vector<std::string_view> AnimationNames(const LevelEntity& entity);
bool HasAnimationName(const LevelEntity& entity, std::string_view name);

// Null if no animation is playing on the track.
std::shared_ptr<TrackEntry> CurrentTrackEntry(const LevelEntity& entity, AnimationTrack track);
// Empty if no animation is playing on the track.
std::string_view CurrentAnimationName(const LevelEntity& entity, AnimationTrack track);

} // namespace EntityAnimationExtensions

} // namespace warren
