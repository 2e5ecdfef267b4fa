/*
 * Decides what the goat does with its current path: walk on, turn to the target, or let the attack
 * sensor look for something to hit. A call that finds the wrong facing only turns the goat. The
 * sensor is asked in a later call, when the facing is right.
 */
#include "simulation/entities/enemies/GoatFollowComponent.h"

#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void GoatFollowComponent::ExecuteActionForPath() {
    if (IsBusy())
        return;
    if (!IsAtEndOfWalk()) {
        MoveAlongPath();
        return;
    }
    const Direction direction = entity->DirectionTowards(*entityToFollow.Get());
    if (direction != entity->movementComponent->FacingDirection())
        RotateTo(direction);
    else
        entity->attackComponent->attackSensor->CheckTriggers();
}

// Turns the goat to where the target will be, as soon as the target starts to move.
void GoatFollowComponent::OnFollowedEntityWillMove(const MoveOperation& operation) {
    const LevelEntity* target = entityToFollow.Get();
    // HasPath() is needed because IsAtEndOfWalk() is also true for an empty path.
    if (target && isFollowing && operation.type != MoveOperation::Type::Recoil && HasPath() && IsAtEndOfWalk() &&
        !IsBusy() && !entity->isMoving)
        RotateTo(entity->DirectionTowards(MovementComponentExtensions::ProjectedLandingPosition(target)));
}

bool GoatFollowComponent::IsAtEndOfWalk() const {
    constexpr float TooExpensive = 50;
    // With fewer than three cells, no cell is left between the goat and its target. This test must
    // come first, as it guards the access to path[1].
    return CurrentPath().size() < 3 || CurrentPath()[1].gCost > TooExpensive;
}

} // namespace warren
