/*
 * Adds opening the portal to the normal pickup of an item.
 */
#include "simulation/entities/items/PortalGemComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/PortalComponent.h"

namespace warren {

void PortalGemComponent::PickUpByEntity(LevelEntity& other) {
    ItemComponent::PickUpByEntity(other);
    const LevelEntity* portal = entity->environment->EntityWithName("portal_ground");
    // Without a matching entity that has a portal component, the gem is picked up like any other
    // item.
    if (portal && portal->portalComponent)
        portal->portalComponent->Open();
}

} // namespace warren
