/*
 * Puts the entity's toggle in charge of the portal: requests go to the ToggleSystem, and the
 * portal opens or closes when onToggleChanged reports the result.
 */
#include "simulation/entities/ground/PortalWallComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

void PortalWallComponent::OnCreate() {
    entity->toggleComponent->onToggleChanged.AddForever([this](bool isOn, LevelEntity*) { isOn ? Open() : Close(); });
}

void PortalWallComponent::QueueToggleTo(bool isOn) {
    // QueueToggle is given no target state, so a request for the current state must stop here.
    if (entity->IsInEnvironment() && entity->toggleComponent->isOn != isOn)
        entity->environment->toggleSystem->QueueToggle(*entity, *entity);
}

} // namespace warren
