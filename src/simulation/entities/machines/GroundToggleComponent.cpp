#include "simulation/entities/machines/GroundToggleComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/LinkableComponent.h"

namespace warren {

void GroundToggleComponent::UnlinkFromSwitch(LevelEntity& switchEntity) {
    ToggleComponent::UnlinkFromSwitch(switchEntity);
    LevelEntity* heir = entity->linkableComponent ? entity->linkableComponent->NextLinkedEntity() : nullptr;
    if (!heir || !heir->toggleComponent || !switchEntity.linkableComponent)
        return;
    switchEntity.linkableComponent->LinkEntity(*heir);
    heir->toggleComponent->LinkToSwitch(switchEntity);
}

} // namespace warren
