/*
 * Frees what is stuck on a ground when the sticky entity lying there goes back to the pool.
 * Outside an environment there is no ground to look up.
 */
#include "entities/ground/StickyComponent.h"

#include "entities/ground/GroundComponent.h"
#include "entities/ground/GroundedComponent.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

void StickyComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.stickyComponent, this);
}

void StickyComponent::OnPool() {
    if (!entity->IsInEnvironment())
        return;
    if (const LevelEntity* ground = entity->environment->GroundEntityAtPosition(entity->WorldCenter())) {
        // Entities enter this list through GroundedComponent::GroundTo, so they have the component
        // used here.
        for (LevelEntity* grounded : ground->groundComponent->GroundedEntities())
            grounded->groundedComponent->isStuck = false;
    }
}

} // namespace warren
