#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A switch that switches itself, at an interval that the level chooses.
class EngineComponent : public EntityComponent {
public:
    void OnUnpooled() override;

    static int IntervalDurationInTicks(int speed);
};

} // namespace warren
