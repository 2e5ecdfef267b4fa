#include "simulation/entities/machines/GroundToggleComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/LinkableComponent.h"

#include <algorithm>

namespace warren {

void GroundToggleComponent::UnlinkFromSwitch(LevelEntity& switchEntity) {
    ToggleComponent::UnlinkFromSwitch(switchEntity);
    if (!entity->linkableComponent || !switchEntity.linkableComponent)
        return;
    // Passes the switch on to another ground of the group. Skips destroyed ground, which stays in the group until it is
    // removed.
    const std::vector<LevelEntity*>& group = entity->linkableComponent->LinkedEntities();
    const auto heir = std::ranges::find_if(group, [](const LevelEntity* ground) {
        return ground->toggleComponent && !DestroyComponentExtensions::IsDestroyed(ground);
    });
    if (heir == group.end())
        return;
    switchEntity.linkableComponent->LinkEntity(**heir);
    (*heir)->toggleComponent->LinkToSwitch(switchEntity);
}

} // namespace warren
