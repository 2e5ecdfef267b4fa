#pragma once

#include "entities/EntityComponent.h"

namespace warren {

// Flows where its tile object faces and takes along what floats; the carrying is its collision component's work.
class RiverComponent : public EntityComponent {
public:
    // For one tile: 96, 64 or 32 by speed.
    int moveDurationInTimeScaledTicks = 0;

    void OnUnpooled() override;
};

} // namespace warren
