/*
 * Moves floating ground that rests on a river tile in the river's start direction. CollisionStay()
 * waits until the ground is at rest, looks ahead tile by tile for the last free place, and queues
 * a single linear ease to it. While the ground is easing, further contacts leave it alone.
 */
#include "simulation/entities/collision/RiverCollisionComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/RiverComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

bool IsAtRest(const LevelEntity& entity) {
    return !(entity.movementComponent && entity.movementComponent->IsMoving()) &&
           !EasingComponentExtensions::IsEasingIntoPosition(&entity);
}

const RiverCollisionComponent* RiverAt(Vector2 position, const LevelEnvironment& environment) {
    for (const LevelEntity* found : environment.EntitiesAtPosition(position)) {
        if (found->riverCollisionComponent)
            return found->riverCollisionComponent;
    }
    return nullptr;
}

} // namespace

void RiverCollisionComponent::OnCreate() {
    CollisionComponent::OnCreate();
    _river = GetComponent<RiverComponent>();
}

bool RiverCollisionComponent::CanCarry(const LevelEntity& other) {
    const GroundType type = GroundComponentExtensions::GetGroundType(&other);
    return other.groundComponent && (type == GroundType::None || type == GroundType::Potion);
}

void RiverCollisionComponent::CollisionStay(LevelEntity& other) {
    if (!GroundComponentExtensions::IsGround(&other) || !IsAtRest(other) ||
        PositionalMovementComponentExtensions::HasPositionalMovement(&other) || !entity->environment->IsSpawnComplete())
        return;

    const Vector2 way = DirectionExtensions::ToVector2(entity->StartDirection());
    Vector2 end = entity->WorldCenter() + way;
    // Only the first place is taken without looking for a river there, so ground can drift off the
    // end of a river.
    if (IsBlockingEntityAtPosition(other, end))
        return;
    // Counts the steps so that the speed stays the same over any distance. With two matching river
    // tiles ahead and no obstacle, `tiles` goes from 1 to 3, and a duration of 20 per tile gives
    // an ease of 60.
    int tiles = 1;
    for (const RiverCollisionComponent* river = RiverAt(end, *entity->environment);
         river && FlowsLike(*river) && !IsBlockingEntityAtPosition(other, end + way);
         river = RiverAt(end, *entity->environment)) {
        end = end + way;
        ++tiles;
    }
    EasingComponentExtensions::QueueEaseIntoPosition(other, end, EaseFunction::Linear,
                                                     _river->moveDurationInTimeScaledTicks * tiles);
}

bool RiverCollisionComponent::IsBlockingEntityAtPosition(const LevelEntity& drifting, Vector2 position) {
    constexpr float Reach = 0.05f;
    entity->environment->FindEntitiesWithinRadius(Reach, position, _inWay);
    return std::ranges::any_of(_inWay, [&drifting](const LevelEntity* other) {
        // Ground that is being moved itself doesn't block, nor does an entity that the drifting
        // one would attack. The drifting entity blocks its own way if it is found at the position.
        return (other == &drifting || GroundComponentExtensions::IsGround(other)) &&
               !PositionalMovementComponentExtensions::HasActivePositionalMovement(other) &&
               !(drifting.attackComponent && drifting.attackComponent->ShouldAttackEntity(*other));
    });
}

// One linear ease has a single direction and speed, so the move must end where either changes.
bool RiverCollisionComponent::FlowsLike(const RiverCollisionComponent& other) const {
    return entity->StartDirection() == other.entity->StartDirection() &&
           _river->moveDurationInTimeScaledTicks == other._river->moveDurationInTimeScaledTicks;
}

} // namespace warren
