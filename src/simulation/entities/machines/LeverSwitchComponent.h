#pragma once

#include "simulation/entities/machines/SwitchComponent.h"

namespace warren {

// A lever that characters pull by walking into it. It can't be pulled while it is still moving.
class LeverSwitchComponent : public SwitchComponent {
public:
    bool ShouldSwitchByEntity(const LevelEntity& other) const override;
};

} // namespace warren
