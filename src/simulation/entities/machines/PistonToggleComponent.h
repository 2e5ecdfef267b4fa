#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// Pushes the paddle out when the piston is switched on, and draws it back when it is switched off.
class PistonToggleComponent : public ToggleComponent {
public:
    void OnStartFeatureUpdated() override;

protected:
    void DidToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
