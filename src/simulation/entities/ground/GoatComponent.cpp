/*
 * Listens to the goat's push event from creation on and decides at each push whether the goat
 * recoils.
 */
#include "simulation/entities/ground/GoatComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void GoatComponent::OnCreate() {
    entity->pushComponent->onPush.AddForever([this](LevelEntity& other) { OnPush(other); });
}

// The goat recoils from friendly characters, but runs over enemies.
void GoatComponent::OnPush(LevelEntity& other) {
    // Things that aren't characters and frozen characters cause no recoil. Who is an enemy is
    // judged by the goat's own charmable component.
    if (other.characterComponent && !FreezableComponentExtensions::IsAnimationFrozen(&other) &&
        !entity->charmableComponent->IsEnemy(&other))
        MovementComponentExtensions::QueueRecoilByEntity(*entity, other);
}

} // namespace warren
