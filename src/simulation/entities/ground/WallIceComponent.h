#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A wall that melts when it burns, and leaves a puddle.
class WallIceComponent : public EntityComponent {
public:
    std::string puddleDecalTemplate;

    static const Record<WallIceComponent>& Settings();

    void OnCreate() override;
};

} // namespace warren
