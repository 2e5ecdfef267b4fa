/*
 * Refuses to push characters during a step of type Move, and leaves every other case to the base
 * class, which rejects recoiling pushers itself.
 */
#include "simulation/entities/collision/SkeletonPushComponent.h"

#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

bool SkeletonPushComponent::ShouldPushEntity(const LevelEntity& other) const {
    const MoveOperation* move = MovementComponentExtensions::CurrentMoveOperation(entity);
    const bool isWalking = move && move->type == MoveOperation::Type::Move;
    return !(isWalking && other.characterComponent) && PushComponent::ShouldPushEntity(other);
}

} // namespace warren
