#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Ground of ice, slippery until a fire has melted it to the end.
class BreakableGroundIceComponent : public EntityComponent {
public:
    void OnCreate() override;
};

} // namespace warren
