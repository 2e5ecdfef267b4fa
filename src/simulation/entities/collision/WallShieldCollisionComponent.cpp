/*
 * Decides for each contact with the shield whether the other entity passes, bounces off or is held
 * inside. WantsContact() drops contacts with entities on the same ground that have no movement
 * component. IsCompatibleForRecoil() and DirectionForRecoil() control the bounce, and
 * CollisionStay() turns protected entities back at the edge through HoldIn(). It also compares the
 * distance before and after the tick to notice that an entity has crossed the radius.
 */
#include "simulation/entities/collision/WallShieldCollisionComponent.h"

#include "core/VectorExtensions.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/enemies/SawComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

using PositionalMovementComponentExtensions::HasActivePositionalMovement;
using SnowmanAttackComponentExtensions::IsCharging;

namespace {

constexpr float ShieldRadius = 0.5f;

// Whether a saw blade at the tip of a rotating rod moves away from the shield. The blade moves along the tangent of its
// circle.
bool IsBladeTurningAwayFrom(const LevelEntity& blade, const LevelEntity& shield) {
    // A blade that isn't rotating counts as not turning away, so IsCompatibleForRecoil() still
    // treats it as kept out unless it is protected.
    if (!blade.sawComponent || !blade.sawComponent->rotatingSaw || !blade.rotationalMovementComponent ||
        !RotationalMovementComponentExtensions::HasActiveRotationalMovement(&blade))
        return false;
    const Vector2 rod = blade.WorldCenter() - blade.sawComponent->rotatingSaw->entity->WorldCenter();
    // With the rod (1, 0), a clockwise blade heads along (0, -1). If the way to the shield is (0,
    // 2), the dot product is -2, so the blade moves away. Counterclockwise, it is +2 and the blade
    // approaches.
    const Vector2 tangent =
        blade.rotationalMovementComponent->IsClockwise() ? Vector2{rod.y, -rod.x} : Vector2{-rod.y, rod.x};
    const Vector2 way = shield.WorldCenter() - blade.WorldCenter();
    return tangent.x * way.x + tangent.y * way.y < 0;
}

// The distance between the two entities before this tick.
float FormerDistance(const LevelEntity& shield, const LevelEntity& other) {
    const auto formerCenter = [](const LevelEntity& entity) {
        return entity.WorldCenter() - entity.positionTracker->LastFrameTranslation();
    };
    return VectorExtensions::DistanceTo(formerCenter(shield), formerCenter(other), 3);
}

} // namespace

bool WallShieldCollisionComponent::Protects(const LevelEntity& other) const {
    // Compares identities: an entity under a different shield, or under none, isn't protected by
    // this one.
    return ShieldComponentExtensions::GetCurrentShield(&other) == entity;
}

bool WallShieldCollisionComponent::WantsContact(CollisionPhase phase, ColliderComponent& other) {
    using GroundedComponentExtensions::GroundEntityToCenterTo;
    const LevelEntity* ground = GroundEntityToCenterTo(entity, false);
    // Two entities without ground don't count as standing together, because the shield's ground
    // must not be null.
    const bool standsBelow = ground && ground == GroundEntityToCenterTo(other.entity, false);
    if (phase != CollisionPhase::Enter || !standsBelow || other.entity->movementComponent)
        return true;
    entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, &other);
    return false;
}

bool WallShieldCollisionComponent::IsCompatibleForRecoil(const LevelEntity& other) const {
    // Entities with a movement component are kept out only while they charge, whether protected or
    // not. All others are kept out unless they are protected or are blades turning away.
    const bool isKeptOut =
        other.movementComponent ? IsCharging(&other) : !Protects(other) && !IsBladeTurningAwayFrom(other, *entity);
    return isKeptOut && CollisionComponent::IsCompatibleForRecoil(other);
}

Direction WallShieldCollisionComponent::DirectionForRecoil(const LevelEntity& other) const {
    // A protected entity that charges still passes IsCompatibleForRecoil(). It gets no direction
    // here; its recoil at the inner edge is queued by HoldIn().
    return Protects(other) ? Direction::None : CollisionComponent::DirectionForRecoil(other);
}

void WallShieldCollisionComponent::WillCauseMovementReversal(LevelEntity& other) {
    CollisionComponent::WillCauseMovementReversal(other);
    // An entity without a collision component can't tell whether the bump is new, so the hit is
    // shown each time.
    if (!other.collisionComponent || other.collisionComponent->IsNewBump())
        entity->wallShieldComponent->AnimateHit();
}

void WallShieldCollisionComponent::CollisionStay(LevelEntity& other) {
    CollisionComponent::CollisionStay(other);

    const float distance = entity->DistanceTo(other);
    // The outer edge of the collider counts: with a collider radius of 0.25, the entity is held
    // from a distance of 0.25 on. Because it must be moving away, one that has already turned back
    // isn't reversed again.
    if (Protects(other) && other.IsMovingAwayFrom(*entity) &&
        distance + other.collisionComponent->ColliderRadius() >= ShieldRadius)
        HoldIn(other);

    // Plays the sound once when the entity enters and once when it leaves, however slowly it moves.
    const float formerDistance = FormerDistance(*entity, other);
    // A step from 0.6 to 0.4 comes in, and one from 0.4 to 0.6 goes out. A step from 0.6 to
    // exactly 0.5 is neither; the next one, to 0.4, then counts as coming in.
    const bool hasComeIn = distance < ShieldRadius && formerDistance >= ShieldRadius;
    const bool hasGoneOut = distance > ShieldRadius && formerDistance <= ShieldRadius;
    if (entity->wallShieldComponent->IsOn() && (hasComeIn || hasGoneOut))
        Cues::PlaySound(*entity, entity->wallShieldComponent->throughSound);
}

void WallShieldCollisionComponent::HoldIn(LevelEntity& other) {
    CollisionSystem& collisions = *entity->environment->collisionSystem;
    // The first match wins: a positional movement is reversed, a charging entity recoils, and a
    // projectile is destroyed. Anything else may leave the shield.
    if (HasActivePositionalMovement(&other)) {
        const Direction direction = other.positionalMovementComponent->CurrentDirection();
        collisions.QueuePositionalMovementReversal(other, *entity, DirectionExtensions::Opposite(direction));
    } else if (IsCharging(&other)) {
        collisions.QueueRecoil(other, *entity);
    } else if (other.GetObstacleType() == ObstacleType::Projectile && other.destroyComponent) {
        other.destroyComponent->DestroyByEntity(*entity);
    }
}

} // namespace warren
