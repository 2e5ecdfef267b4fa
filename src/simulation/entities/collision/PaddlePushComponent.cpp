/*
 * Chooses which entities a paddle pushes and builds the move that carries them off. While the
 * piston is pushing, whatever can move and lies around the paddle's extended position qualifies;
 * otherwise the general push rules decide. The direction comes from the collision component, so
 * pushes and bounces agree.
 */
#include "simulation/entities/collision/PaddlePushComponent.h"

#include "core/VectorExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

bool PaddlePushComponent::ShouldPushEntity(const LevelEntity& other) const {
    // Keeps a push that is under way from being started again.
    if (IsPushing(other))
        return false;
    const PistonComponent* piston = entity->paddleComponent->piston;
    return (piston && piston->IsPushing() && EntityIsWithinPushPath(other)) || PushComponent::ShouldPushEntity(other);
}

std::shared_ptr<MoveOperation> PaddlePushComponent::MoveOperationForPush(LevelEntity& other) const {
    if (!MovementComponentExtensions::IsMovementComponentEnabled(&other))
        return nullptr;
    return RecoilOperationForPush(other, entity->collisionComponent->DirectionForRecoil(other));
}

bool PaddlePushComponent::PositionIsWithinPushPath(Vector2 position) const {
    const PistonComponent* piston = entity->paddleComponent->piston;
    // The limit is inclusive: with a radius of 0.5, a position 0.5 away counts and one 0.6 away
    // doesn't.
    return piston && VectorExtensions::DistanceTo(position, piston->PaddleOnPosition()) <=
                         entity->collisionComponent->ColliderRadius();
}

bool PaddlePushComponent::EntityIsWithinPushPath(const LevelEntity& other) const {
    if (!other.movementComponent)
        return false;
    // Needs an attached piston, which ShouldPushEntity() checks before it calls this.
    const Vector2 end = entity->paddleComponent->piston->PaddleOnPosition();
    const auto inWay = entity->environment->EntitiesWithinRadius(entity->collisionComponent->ColliderRadius(), end);
    return std::ranges::find(inWay, &other) != inWay.end();
}

} // namespace warren
