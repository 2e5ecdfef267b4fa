#pragma once

#include "entities/EntityComponent.h"

namespace warren {

// Ground of ice, slippery until a fire has melted it to the end.
class BreakableGroundIceComponent : public EntityComponent {
public:
    int PoolPriority() const override { return PoolPriority::BreakableGroundIce; }
    void OnCreate() override;
    void OnPool() override;
};

} // namespace warren
