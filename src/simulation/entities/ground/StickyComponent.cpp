/*
 * Frees everything that stands on the ground under a sticky entity when that entity goes back to
 * the pool.
 */
#include "simulation/entities/ground/StickyComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

void StickyComponent::OnPool() {
    // Without a level there is no ground to look up.
    if (!entity->IsInEnvironment())
        return;
    if (const LevelEntity* ground = entity->environment->GroundEntityAtPosition(entity->WorldCenter())) {
        for (LevelEntity* grounded : ground->groundComponent->GroundedEntities())
            grounded->groundedComponent->isStuck = false;
    }
}

} // namespace warren
