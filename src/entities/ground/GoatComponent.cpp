/*
 * Makes a goat recoil when it pushes a character that is neither frozen nor its enemy. The entity
 * needs push and charmable components, as both are used unchecked.
 */
#include "entities/ground/GoatComponent.h"

#include "entities/LevelEntity.h"
#include "entities/collision/PushComponent.h"
#include "entities/destruction/CharmableComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "entities/movement/MovementComponent.h"

namespace warren {

void GoatComponent::OnCreate() {
    entity->pushComponent->onPush.AddForever([this](LevelEntity& other) { OnPush(other); });
}

// It bounces off its friends and runs its enemies down.
void GoatComponent::OnPush(LevelEntity& other) {
    // Enmity is asked at each push, not remembered. A frozen friend is treated like an obstacle
    // that isn't a character: no recoil.
    if (other.characterComponent && !FreezableComponentExtensions::IsAnimationFrozen(&other) &&
        !entity->charmableComponent->IsEnemy(&other))
        MovementComponentExtensions::QueueRecoilByEntity(*entity, other);
}

} // namespace warren
