/*
 * Forwards the question for a part's ground to its owner; the answer is null while no owner is
 * set.
 */
#include "simulation/entities/ground/GroundedDelegateComponent.h"

#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

LevelEntity* GroundedDelegateComponent::GroundEntityToCenterTo() const {
    return GroundedComponentExtensions::GroundEntityToCenterTo(groundedDelegate, false);
}

} // namespace warren
