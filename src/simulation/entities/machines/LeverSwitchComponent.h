#pragma once

#include "simulation/entities/machines/SwitchComponent.h"

namespace warren {

// Characters pull a lever by walking into it, once it has come to rest.
class LeverSwitchComponent : public SwitchComponent {
public:
    bool ShouldSwitchByEntity(const LevelEntity& other) const override;
};

} // namespace warren
