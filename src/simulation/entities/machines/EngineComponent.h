#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A switch that toggles automatically. The interval depends on the speed of the tile object.
class EngineComponent : public EntityComponent {
public:
    void OnUnpooled() override;

    static int IntervalDurationInTicks(int speed);
};

} // namespace warren
