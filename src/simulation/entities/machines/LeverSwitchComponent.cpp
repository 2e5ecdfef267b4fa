#include "simulation/entities/machines/LeverSwitchComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// A character with a bomb crown explodes when it touches the lever. If that destroys the lever, the lever isn't
// switched.
bool LeverSwitchComponent::ShouldSwitchByEntity(const LevelEntity& other) const {
    if (entity->destroyComponent && ItemInventoryComponentExtensions::HasCrown(&other, ElementalType::Bomb))
        return false;
    if (!other.characterComponent || timeScaledTicksUntilAnimationComplete > 0)
        return false;

    const LevelEntity* landing = MovementComponentExtensions::ProjectedLandingEntity(&other);
    if (landing && landing == GroundedComponentExtensions::GroundEntityToCenterTo(entity, false))
        return true;
    const MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(&other);
    return operation && operation->mover == entity; // true if the character is bouncing off the lever
}

} // namespace warren
