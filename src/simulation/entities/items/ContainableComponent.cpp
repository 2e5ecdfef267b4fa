#include "simulation/entities/items/ContainableComponent.h"

#include "engine/Record.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

const Record<ContainableComponent>& ContainableComponent::Settings() {
    static const Record<ContainableComponent> Fields = {
        Component::Settings(),
        {"hideInContainer", &ContainableComponent::hideInContainer},
    };
    return Fields;
}

// Places the contents on the tile from which the container was pushed, if the container is still in the first half of
// its step. But if the container was crushed, contents that can move stay with it, and are crushed, too.
void ContainableComponent::WillReleaseFromContainer(const LevelEntity& container) {
    const MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(&container);
    if (!operation || !operation->mover || !operation->mover->pushComponent || !operation->positionEaser ||
        !operation->fromLanding)
        return;
    const bool isInFirstHalf = operation->positionEaser->elapsed <= operation->positionEaser->tickDuration * 0.5f;
    const bool isCrushedAlong = container.destroyComponent->wasCrushed && entity->movementComponent;
    if (isInFirstHalf && !isCrushedAlong)
        entity->positionTracker->UpdatePosition(operation->fromLanding->position);
}

void ContainableComponent::DidReleaseFromContainer(const LevelEntity& container) {
    const DestroyComponent& destruction = *container.destroyComponent;
    if (!destruction.wasCrushed || !container.movementComponent ||
        !DestroyComponentExtensions::IsDestroyComponentEnabled(entity))
        return;
    entity->destroyComponent->wasCrushed = true;
    entity->destroyComponent->DestroyByEntity(*destruction.destroyer);
}

} // namespace warren
