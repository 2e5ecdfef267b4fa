#include "simulation/entities/machines/SpikesToggleComponent.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"

namespace warren {

void SpikesToggleComponent::OnStartFeatureUpdated() {
    ToggleComponent::OnStartFeatureUpdated();
    entity->flatnessComponent->isFlat = !isOn; // set here for the builder, where entities aren't updated each tick
}

// Raises or lowers the spikes. Enemies avoid raised spikes, so their path finding is updated, too.
void SpikesToggleComponent::DidToggleByEntity(LevelEntity*) {
    if (isOn)
        entity->attackComponent->AttackInDirection(Direction::None);
    else
        entity->attackComponent->EndAttack();
    entity->environment->followSystem->QueueChangedFollowCostCoordinate(*NearestCoordinate(entity));
}

} // namespace warren
