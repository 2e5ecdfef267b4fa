/*
 * Keeps a pressure plate's switch in step with what stands on it. A lasting contact turns it on,
 * and the end of a contact turns it off if nothing suitable remains. The same switch call serves
 * both directions, so each caller checks isOn first.
 */
#include "simulation/entities/collision/PlateCollisionComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

void PlateCollisionComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    // A plate that is on when it leaves the level is switched once more, with itself as the cause.
    if (entity->switchComponent->isOn)
        entity->switchComponent->SwitchByEntity(entity);
}

bool PlateCollisionComponent::ShouldHandleCollisionEvent(const LevelEntity& other) const {
    // Contacts have no effect until the level has finished spawning.
    return entity->environment->IsSpawnComplete() && CollisionComponent::ShouldHandleCollisionEvent(other);
}

void PlateCollisionComponent::CollisionStay(LevelEntity& other) {
    CollisionComponent::CollisionStay(other);
    // Without the isOn check, an entity standing still would operate the switch again at each
    // Stay.
    if (!entity->switchComponent->isOn && ShouldEntityCauseOnState(other))
        entity->switchComponent->SwitchByEntity(&other);
}

void PlateCollisionComponent::CollisionExit() {
    CollisionComponent::CollisionExit();
    // The exit doesn't tell who left, so the remaining contacts are searched. If one of two crates
    // on the plate moves away, the other keeps it on.
    if (entity->switchComponent->isOn && !IsInContactWithEntityCausingOnState())
        entity->switchComponent->SwitchByEntity(nullptr);
}

// Whether the entity stands on the plate's tile. Entities that only touch the plate from a neighbouring tile don't
// count.
bool PlateCollisionComponent::ShouldEntityCauseOnState(const LevelEntity& other) const {
    const LevelEntity* landing = MovementComponentExtensions::CurrentLandingEntity(&other);
    // The entity's landing tile must be the very tile under the plate's centre. Destroyed entities
    // no longer hold the plate down.
    return landing && landing == GroundedComponentExtensions::GroundEntityToCenterTo(entity, false) &&
           other.movementComponent && !DestroyComponentExtensions::IsDestroyed(&other);
}

bool PlateCollisionComponent::IsInContactWithEntityCausingOnState() const {
    return std::ranges::any_of(EntitiesInContact(),
                               [this](const LevelEntity* other) { return ShouldEntityCauseOnState(*other); });
}

} // namespace warren
