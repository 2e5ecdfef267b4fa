/*
 * Lets an entity without a grounded component answer with the ground of another entity, its
 * groundedDelegate.
 */
#include "entities/ground/GroundedDelegateComponent.h"

#include "entities/ComponentSlots.h"
#include "entities/ground/GroundedComponent.h"

namespace warren {

void GroundedDelegateComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.groundedDelegateComponent, this);
}

LevelEntity* GroundedDelegateComponent::GroundEntityToCenterTo() const {
    // Passing false ends the search after one step, so two entities that delegate to each other
    // can't recurse forever.
    return GroundedComponentExtensions::GroundEntityToCenterTo(groundedDelegate, false);
}

} // namespace warren
