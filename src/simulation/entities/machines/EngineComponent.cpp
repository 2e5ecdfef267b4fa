/*
 * Sets the toggle interval of an engine from its tile object's speed.
 */
#include "simulation/entities/machines/EngineComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"

namespace warren {

void EngineComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    entity->toggleEngineComponent->intervalDurationInTicks = IntervalDurationInTicks(entity->tileObject->Speed());
}

int EngineComponent::IntervalDurationInTicks(int speed) {
    constexpr int DefaultSpeed = 2;
    // Speeds 1, 2 and 3 give 80, 64 and 48 ticks; any other speed counts as 2.
    return 96 - 16 * (speed >= 1 && speed <= 3 ? speed : DefaultSpeed);
}

} // namespace warren
