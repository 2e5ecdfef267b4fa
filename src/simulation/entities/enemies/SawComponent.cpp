/*
 * Gives an entity the behaviour of a saw blade: it filters the targets of the attack component,
 * plays sounds and animations, and works out which way the blade is moving. On a rod, the saw's
 * update makes the rod reposition it, and its direction follows from the rotation. A loose saw
 * takes its direction from the positional movement component. Rod and saw point to each other, so
 * removal clears the rod's pointer and pooling clears the saw's.
 */
#include "simulation/entities/enemies/SawComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

using EntityAnimationExtensions::SetSkeletonAnimation;

const Record<SawComponent>& SawComponent::Settings() {
    static const Record<SawComponent> Fields = {
        Component::Settings(),
        {"idleSound", &SawComponent::idleSound},
    };
    return Fields;
}

void SawComponent::OnCreate() {
    // The handlers are added here and not in OnUnpooled(), because each reuse from the pool would
    // add them once more.
    entity->attackComponent->shouldIgnoreAttack = [this](const LevelEntity& other) {
        return ShouldIgnoreAttack(other);
    };
    entity->collisionComponent->onWillBeReversedByEntity.AddForever([this](LevelEntity&) { OnReversedByEntity(); });
    entity->toggleComponent->onToggleChanged.AddForever(
        [this](bool, LevelEntity*) { SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "triggered"); });
}

void SawComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    Cues::Tell(Cue::Kind::LoopingSound, *entity, idleSound);
}

void SawComponent::OnPool() {
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
    // The exchange also unlinks the saw from its rod, so that a reused saw doesn't move with an
    // old rod. A loose saw keeps its rotation component.
    if (std::exchange(rotatingSaw, nullptr))
        entity->rotationalMovementComponent = nullptr; // the rotation component belongs to the rod
}

void SawComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    // Matters when the saw is removed before its rod. Otherwise the rod would go on to move the
    // saw and later remove it a second time.
    if (rotatingSaw)
        rotatingSaw->sawEntity = nullptr;
}

void SawComponent::SyncedUpdate(int, int) {
    if (rotatingSaw)
        rotatingSaw->UpdateSawPosition();
}

Vector2 SawComponent::DirectionVector() const {
    const RotationalMovementComponent* rotation = entity->rotationalMovementComponent;
    if (!entity->isMoving && !(rotation && rotation->IsRotating()))
        return {};
    if (rotatingSaw && rotation) {
        // The direction is at a right angle to the rod. With a rodLength of 1 and a rotation of 0,
        // the tip is (0, 1) and its negative (0, -1). Turned by 90 for a clockwise rod, that gives
        // (1, 0), east; turned by -90, it gives (-1, 0), west. The result is as long as the rod,
        // so it isn't a unit vector.
        const Vector2 tip = rotatingSaw->LocalRodTipPosition(rotation->Rotation());
        return VectorExtensions::Rotate(tip * -1.0f, rotation->IsClockwise() ? 90 : -90);
    }
    if (entity->positionalMovementComponent)
        return DirectionExtensions::ToVector2(entity->positionalMovementComponent->CurrentDirection());
    return {};
}

void SawComponent::OnReversedByEntity() {
    const Direction direction = DirectionExtensions::ToDirection(DirectionVector());
    const bool isUpright = direction == Direction::North || direction == Direction::South;
    SetSkeletonAnimation(*entity, AnimationTrack::Secondary, isUpright ? "bounce_ns" : "bounce_ew");
}

// A shield protects the other entity from the saw, unless one of them is crossing the border of the shield.
bool SawComponent::ShouldIgnoreAttack(const LevelEntity& other) const {
    const LevelEntity* shieldOfOther = ShieldComponentExtensions::GetCurrentShield(&other);
    // This also holds when neither of them has a shield, as both pointers are null then. The saw
    // attacks normally in that case.
    if (ShieldComponentExtensions::GetCurrentShield(entity) == shieldOfOther)
        return false;
    if (shieldOfOther && IsLeavingShieldForSaw(other, *shieldOfOther))
        return false;

    if (entity->attackComponent->IsTooHard(other))
        return true;
    // The shields differ here. The other entity is still hit if it moves towards the saw, or if
    // the two centers already coincide within the tolerance.
    return !other.IsMovingTowards(*entity) &&
           !VectorExtensions::EqualsWithTolerance(entity->WorldCenter(), other.WorldCenter(), 2);
}

bool SawComponent::IsLeavingShieldForSaw(const LevelEntity& other, const LevelEntity& shield) const {
    // The move must start from the ground entity on which the shield itself is centered. A move
    // from another cell doesn't count as leaving the shield.
    if (!other.collisionComponent || !other.isMoving ||
        MovementComponentExtensions::FromLandingEntity(&other) !=
            GroundedComponentExtensions::GroundEntityToCenterTo(&shield, false))
        return false;
    // Searches around the place where the move will end, not where the entity is now, so the saw
    // counts if it is within the collider's radius of the landing position.
    const auto entities = entity->environment->EntitiesWithinRadius(
        other.collisionComponent->ColliderRadius(), MovementComponentExtensions::ProjectedLandingPosition(&other));
    return std::ranges::find(entities, entity) != entities.end();
}

} // namespace warren
