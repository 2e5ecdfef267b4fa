/*
 * Makes the on state of spikes count in the level: it picks their tile layer, starts or ends their
 * attack, and reports their cell to the follow system.
 */
#include "entities/machines/SpikesToggleComponent.h"

#include "entities/LevelEntity.h"
#include "entities/enemies/AttackComponent.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

TileLayer SpikesToggleComponent::DynamicLayer() const {
    return entity->StartsOn() ? TileLayer::Middle : TileLayer::Bottom;
}

// Raised spikes also change which ways enemies avoid.
void SpikesToggleComponent::DidToggleByEntity(LevelEntity*) {
    if (isOn)
        entity->attackComponent->AttackInDirection(Direction::None);
    else
        entity->attackComponent->EndAttack();
    // Queued for both states, since lowering the spikes changes the cost too.
    entity->environment->followSystem->QueueChangedFollowCostCoordinate(*NearestCoordinate(entity));
}

} // namespace warren
