#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// An engine toggles itself at its interval and then works as a switch. Other switches only turn it on and off.
class EngineToggleComponent : public ToggleComponent {
public:
    void OnUnpooled() override;

    void ToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
