#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// An engine toggles itself at regular intervals, and each time acts as a switch. Other switches only start and stop it.
class EngineToggleComponent : public ToggleComponent {
public:
    void OnUnpooled() override;

    void ToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
