#pragma once

#include "core/Direction.h"
#include "engine/TrackEntry.h"
#include "simulation/entities/animation/AnimationTrack.h"

#include <memory>
#include <string_view>
#include <vector>

namespace warren {

class LevelEntity;

// How everybody plays animations on an entity. All of it bears an entity without a figure.
//
// An animation has one name, whichever way the figure faces; a direction turns the figure first.
namespace EntityAnimationExtensions {

// Null, with nothing changed, when there is no such animation. What must happen at its end or at one of its events is
// added to the returned entry, which tells it during the update of the figure.
std::shared_ptr<TrackEntry> SetSkeletonAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                                 bool isLooping = false, Direction direction = Direction::None);

// After what the track plays now; with a delay above 0, so many ticks later.
std::shared_ptr<TrackEntry> AddAnimation(const LevelEntity& entity, AnimationTrack track, std::string_view name,
                                         bool isLooping = false, float delay = 0);

void ClearAnimation(const LevelEntity& entity, AnimationTrack track);
void ResetSkeleton(const LevelEntity& entity);
bool HasSkeleton(const LevelEntity& entity);

// In gameplay ticks at normal speed. Logs an error and returns 0 when the animation is missing.
int AnimationDurationInTicks(const LevelEntity& entity, std::string_view name);

std::vector<std::string_view> AnimationNames(const LevelEntity& entity);
bool HasAnimationName(const LevelEntity& entity, std::string_view name);

// Null for an empty track.
std::shared_ptr<TrackEntry> CurrentTrackEntry(const LevelEntity& entity, AnimationTrack track);
// Empty for an empty track.
std::string_view CurrentAnimationName(const LevelEntity& entity, AnimationTrack track);

} // namespace EntityAnimationExtensions

} // namespace warren
