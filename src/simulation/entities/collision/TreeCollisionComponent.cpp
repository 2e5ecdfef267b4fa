/*
 * Answers a bounce with a recoil animation that leads back to the idle one, and spawns the
 * particles of the collision. The sway follows the direction from the bouncing entity towards this
 * one. Setting ignoreRecoilAnimation leaves out the animation, but not the particles.
 */
#include "simulation/entities/collision/TreeCollisionComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

namespace warren {

const Record<TreeCollisionComponent>& TreeCollisionComponent::Settings() {
    static const Record<TreeCollisionComponent> Fields = {
        CollisionComponent::Settings(),
        {"ignoreRecoilAnimation", &TreeCollisionComponent::ignoreRecoilAnimation},
        {"particles", &TreeCollisionComponent::particles},
    };
    return Fields;
}

void TreeCollisionComponent::WillCauseMovementReversal(LevelEntity& other) {
    CollisionComponent::WillCauseMovementReversal(other);
    if (!ignoreRecoilAnimation)
        PlayRecoilAnimation(other.DirectionTowards(*entity));
}

void TreeCollisionComponent::PlayRecoilAnimation(Direction direction) {
    constexpr std::string_view Animation = "recoil";
    // A second bounce during the recoil lets the running animation finish instead of restarting
    // it. Without a direction, there is no sway.
    if (direction == Direction::None ||
        EntityAnimationExtensions::CurrentAnimationName(*entity, AnimationTrack::Primary) == Animation)
        return;
    const auto swaying =
        EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, Animation, false, direction);
    // Nothing else here restores the idle animation, so the handler is needed whenever the recoil
    // has really started.
    if (swaying)
        swaying->onComplete.AddForever(
            [this](TrackEntry&) { entity->skeletonAnimationComponent->PlayIdleAnimation(); });
}

void TreeCollisionComponent::DisplayCollisionParticles(const LevelEntity&) const {
    Cues::SpawnParticles(*entity, particles);
}

} // namespace warren
