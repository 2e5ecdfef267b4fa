/*
 * Keeps the particles going while the simulation says the entity is asleep.
 */
#include "presentation/SleepComponent.h"

#include "simulation/entities/ground/RabbitComponent.h"

namespace warren {

bool SleepComponent::ShouldEmit() const {
    return RabbitComponentExtensions::IsAsleep(Entity());
}

} // namespace warren
