/*
 * Sets other entities moving when this one runs into them. ShouldPushEntity() decides whether a
 * push may start, MoveOperationForPush() builds the step, and Push() records the other entity and
 * queues that step on it. The list of pushed entities keeps the same push from starting again
 * until CompletePush() empties it.
 */
#include "simulation/entities/collision/PushComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/entities/collision/ColliderInfo.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

using namespace MovementComponentExtensions;
using FreezableComponentExtensions::IsAnimationFrozen;

const Record<PushComponent>& PushComponent::Settings() {
    static const Record<PushComponent> Fields = {
        Component::Settings(),
        {"pushSound", &PushComponent::pushSound},
    };
    return Fields;
}

// The list and the block belong to one life of the entity, so neither may carry over to the next.
void PushComponent::OnPool() {
    CompletePush();
    preventPushUntilNextFrame = false;
}

void PushComponent::PreventPushUntilNextFrame() {
    // IsIdle() is false while the flag is set. The component must be awake for SyncedUpdate() to
    // run and lift the block.
    preventPushUntilNextFrame = true;
    Wake();
}

void PushComponent::SyncedUpdate(int, int) {
    preventPushUntilNextFrame = false;
}

bool PushComponent::ShouldPushEntity(const LevelEntity& other) const {
    const MoveOperation* move = CurrentMoveOperation(entity);
    if (preventPushUntilNextFrame || IsAnimationFrozen(entity) || !IsMovementComponentEnabled(&other) ||
        IsRecoiling(&other) || (move && move->type == MoveOperation::Type::Recoil))
        return false;

    // A frozen character can be pushed by anything, a charmed one only by its friends, and any other character by
    // nothing.
    if (other.characterComponent && !IsAnimationFrozen(&other)) {
        const CharmableComponent* charmable = other.charmableComponent;
        if (!charmable || !charmable->isAffected || charmable->IsEnemy(entity))
            return false;
    }
    return IsRunningInto(other);
}

bool PushComponent::IsRunningInto(const LevelEntity& other) const {
    const ColliderInfo info(*entity);
    // An entity that is already on the list is refused, so a lasting contact can't start the same
    // push twice.
    return !IsPushing(other) && info.IsMovingTowards(other) && info.IsFacing(other);
}

std::shared_ptr<MoveOperation> PushComponent::MoveOperationForPush(LevelEntity& other) const {
    if (!IsMovementComponentEnabled(&other))
        return nullptr;
    const MoveOperationPtr move = entity->environment->moveOperationFactory->MoveOperationForMoveInDirection(
        other, CurrentDirection(*entity), entity);
    move->isBeingPushed = true;
    return move;
}

std::shared_ptr<MoveOperation> PushComponent::RecoilOperationForPush(LevelEntity& other, Direction direction) const {
    const MoveOperationPtr move =
        entity->environment->moveOperationFactory->MoveOperationForRecoilInDirection(other, direction, entity);
    move->isBeingPushed = true;
    return move;
}

void PushComponent::Push(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation) {
    Cues::PlaySound(*entity, pushSound);
    // Recorded before the step is queued and onPush is raised, so that listeners already see
    // IsPushing() return true.
    entitiesBeingPushed.emplace_back(&other);
    QueuePushOperation(other, moveOperation);
    onPush.Raise(other);
}

void PushComponent::QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation) {
    // Replaces any step that is already queued. The other entity must have a movement component.
    other.movementComponent->queuedMoveOperation = moveOperation;
}

bool PushComponent::IsPushing(const LevelEntity& other) const {
    return std::ranges::any_of(entitiesBeingPushed,
                               [&other](const LivingEntity& pushed) { return pushed.Get() == &other; });
}

} // namespace warren
