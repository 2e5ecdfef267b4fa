/*
 * Sets up steps for moves, slips and recoils. Each public method takes a freshly reset step from
 * Make and then sets what may happen to it in the queue. Make keeps a pointer to each step in
 * _made, and hands a step out again once nobody else holds it.
 */
#include "simulation/MoveOperationFactory.h"

#include "simulation/entities/movement/MoveAnimationComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <memory>

namespace warren {

MoveOperationPtr MoveOperationFactory::MoveOperationForMoveInDirection(LevelEntity& entity, Direction direction,
                                                                       LevelEntity* mover) {
    MoveOperationPtr operation = Make(entity, MoveOperation::Type::Move, direction);
    operation->queueTenancyOptions = MoveOperation::CanBeRushed | MoveOperation::CanBeCancelled;
    operation->addToQueueBehaviour = MoveOperation::AddToQueueBehaviour::RushCurrent;
    operation->mover = mover;
    return operation;
}

MoveOperationPtr MoveOperationFactory::MoveOperationForSlipInDirection(LevelEntity& entity, Direction direction) {
    MoveOperationPtr operation = Make(entity, MoveOperation::Type::Slip, direction);
    // Unlike a move or a recoil, a slip can't be rushed, and it keeps the default behaviour on
    // joining the queue.
    operation->queueTenancyOptions = MoveOperation::CanBeCancelled;
    return operation;
}

MoveOperationPtr MoveOperationFactory::MoveOperationForRecoilInDirection(LevelEntity& entity, Direction direction,
                                                                         LevelEntity* mover) {
    MoveOperationPtr operation = Make(entity, MoveOperation::Type::Recoil, direction);
    operation->queueTenancyOptions = MoveOperation::CanBeRushed | MoveOperation::CanBeCancelled;
    // A recoil cancels the current step, while a move only rushes it.
    operation->addToQueueBehaviour = MoveOperation::AddToQueueBehaviour::CancelCurrent;
    operation->mover = mover;
    return operation;
}

MoveOperationPtr MoveOperationFactory::Make(LevelEntity& entity, MoveOperation::Type type, Direction direction) {
    // A count of 1 means that only _made still holds the step. Whoever keeps a plain pointer or
    // reference doesn't count, and may see the step turn into another one.
    const auto unused = std::ranges::find_if(_made, [](const MoveOperationPtr& made) { return made.use_count() == 1; });
    const MoveOperationPtr operation =
        unused == _made.end() ? _made.emplace_back(std::make_shared<MoveOperation>()) : *unused;

    // Resets everything, including the listeners of the previous use.
    std::destroy_at(operation.get());
    // Builds the new step in the same memory, so the shared pointer stays valid.
    std::construct_at(operation.get());
    operation->entity = &entity;
    operation->type = type;
    operation->tileDirection = direction;
    // The entity must have a movementComponent; the animation component is optional.
    operation->timeScaledTickDuration = entity.movementComponent->DurationInTimeScaledTicksForMoveType(type);
    if (entity.moveAnimationComponent)
        operation->baseAnimationName = entity.moveAnimationComponent->AnimationNameForMoveType(type);
    return operation;
}

} // namespace warren
