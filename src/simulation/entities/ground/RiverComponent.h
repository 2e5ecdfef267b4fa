#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Flows where its tile object faces and takes along what floats; the carrying is its collision component's work.
class RiverComponent : public EntityComponent {
public:
    // For one tile: 96, 64 or 32 by speed. Without a valid speed it is slow.
    int moveDurationInTimeScaledTicks = 0;

    std::string idleSound;

    static const Record<RiverComponent>& Settings();

    void OnUnpooled() override;
    void OnPool() override;
};

} // namespace warren
