/*
 * Picking up the gem runs the base pickup first, then opens the portal on the entity named
 * "portal_ground"; without that entity or its portal component, only the pickup happens.
 */
#include "entities/items/PortalGemComponent.h"

#include "entities/LevelEntity.h"
#include "entities/ground/PortalComponent.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

void PortalGemComponent::PickUpByEntity(LevelEntity& other) {
    ItemComponent::PickUpByEntity(other);
    const LevelEntity* portal = entity->environment->EntityWithName("portal_ground");
    if (portal && portal->portalComponent)
        portal->portalComponent->Open();
}

} // namespace warren
