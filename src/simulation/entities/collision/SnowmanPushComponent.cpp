/*
 * Lets a moving snowman throw what it runs into instead of just setting it walking.
 * ShouldPushEntity() admits more entities than the base class does, and MoveOperationForPush()
 * builds a recoil for them in the way that DirectionForPush() picks. A snowman that isn't moving
 * falls back to the ordinary push.
 */
#include "simulation/entities/collision/SnowmanPushComponent.h"

#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

using namespace MovementComponentExtensions;

namespace {

// Whether a shield keeps the two entities apart: a charge that began under a shield ends at the edge of that shield.
bool IsKeptApartByShield(const LevelEntity& snowman, const LevelEntity& other) {
    if (!snowman.attackComponent || !snowman.attackComponent->isAttacking)
        return false;
    const LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(&snowman);
    return shield && shield != ShieldComponentExtensions::GetCurrentShield(&other);
}

bool MeetHeadOn(const LevelEntity& snowman, const LevelEntity& other) {
    return IsRecoiling(&other) && snowman.MovingDirection() == DirectionExtensions::Opposite(other.MovingDirection());
}

} // namespace

bool SnowmanPushComponent::ShouldPushEntity(const LevelEntity& other) const {
    if (IsKeptApartByShield(*entity, other) || ItemInventoryComponentExtensions::HasCrown(&other, ElementalType::Bomb))
        return false;
    const bool canThrow = !FreezableComponentExtensions::IsAnimationFrozen(entity) &&
                          IsMovementComponentEnabled(&other) && !MeetHeadOn(*entity, other);
    // Asks IsRunningInto() directly, because the base class would refuse recoiling entities and
    // uncharmed characters.
    return (canThrow && IsRunningInto(other)) || PushComponent::ShouldPushEntity(other);
}

std::shared_ptr<MoveOperation> SnowmanPushComponent::MoveOperationForPush(LevelEntity& other) const {
    if (!entity->isMoving || !IsMovementComponentEnabled(&other))
        return PushComponent::MoveOperationForPush(other);

    // If the snowman's step takes 12 ticks, a recoil of 15 is cut to 11, while one of 8 stays as
    // it is.
    const MoveOperationPtr move = RecoilOperationForPush(other, DirectionForPush(other));
    // Ends the push before the snowman's own step, so that the other entity is out of the way when the snowman arrives.
    if (const MoveOperation* own = CurrentMoveOperation(entity))
        move->timeScaledTickDuration = std::min(move->timeScaledTickDuration, own->timeScaledTickDuration - 1);
    return move;
}

Direction SnowmanPushComponent::DirectionForPush(const LevelEntity& other) const {
    const LevelEntity* landing = ProjectedLandingEntity(entity);
    // An entity that recoils onto the snowman's landing, or has started from it, is thrown along
    // the snowman's own step. Otherwise the collision component chooses the way.
    const bool isComingBack =
        (IsRecoiling(&other) && ProjectedLandingEntity(&other) == landing) || FromLandingEntity(&other) == landing;
    const MoveOperation* move = CurrentMoveOperation(entity);
    const Direction direction =
        isComingBack && move ? move->tileDirection : entity->collisionComponent->DirectionForRecoil(other);
    // Without a direction, an entity on the snowman's destination that comes towards it would not
    // be thrown ahead, so the snowman's own direction is used.
    if (direction == Direction::None && landing == CurrentLandingEntity(&other) &&
        other.IsMovingTowards(CurrentLandingPosition(entity)))
        return entity->MovingDirection();
    return direction;
}

} // namespace warren
