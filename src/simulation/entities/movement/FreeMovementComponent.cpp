/*
 * Eases an entity in a straight line from its current centre to a given point, without asking any
 * ground or landing on the way. MoveTo replaces the easer and starts the animation and the sound;
 * FixedUpdate then advances the easer by one tick per call and hands the result to the position
 * tracker.
 */
#include "simulation/entities/movement/FreeMovementComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

const Record<FreeMovementComponent>& FreeMovementComponent::Settings() {
    static const Record<FreeMovementComponent> Fields = {
        Component::Settings(),
        {"easeFunction", &FreeMovementComponent::easeFunction},
        {"moveSound", &FreeMovementComponent::moveSound},
    };
    return Fields;
}

void FreeMovementComponent::OnPool() {
    _walk = {};
}

void FreeMovementComponent::FixedUpdate() {
    if (_walk.IsComplete())
        return;
    const Vector3 position = _walk.Update(1);
    entity->positionTracker->UpdatePosition({position.x, position.y});
}

void FreeMovementComponent::MoveTo(Vector2 position) {
    constexpr float DurationInTicks = 6;

    // Drops the old walk even if the method returns early below because the position lies in no
    // direction from here.
    _walk = {};
    const Direction direction = entity->DirectionTowards(position);
    if (direction == Direction::None)
        return;

    const Vector2 start = entity->WorldCenter();
    // Starts at the current centre, so a call in the middle of a walk goes on from there, again
    // with the full six ticks.
    _walk = {{start.x, start.y}, {position.x, position.y}, DurationInTicks, easeFunction};
    if (const auto walking = EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "move",
                                                                             false, direction)) {
        walking->onComplete.AddForever([this](TrackEntry&) {
            entity->skeletonAnimationComponent->PlayIdleAnimation();
            // Clears the walking animation, because its last pose would cover the idle animation.
            EntityAnimationExtensions::ClearAnimation(*entity, AnimationTrack::Secondary);
        });
    }
    Cues::PlaySound(*entity, moveSound);
}

} // namespace warren
