/*
 * Decides which entities bounce off a portal wall: none that share its ground, and of the others
 * all but those that move north while its toggle is on.
 */
#include "simulation/entities/collision/PortalWallCollisionComponent.h"

#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

bool PortalWallCollisionComponent::ShouldRecoilCollidingEntity(LevelEntity& other) const {
    using GroundedComponentExtensions::GroundEntityToCenterTo;
    const LevelEntity* ground = GroundEntityToCenterTo(entity, false);
    // The shared ground counts before the toggle, so an entity that leaves it isn't trapped when
    // the portal closes.
    if (ground && (ground == GroundEntityToCenterTo(&other, false) ||
                   ground == MovementComponentExtensions::FromLandingEntity(&other)))
        return false;
    const bool isOpen = entity->toggleComponent && entity->toggleComponent->isOn;
    return !isOpen || other.MovingDirection() != Direction::North;
}

} // namespace warren
