#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// On pushes the paddle out, off draws it back.
class PistonToggleComponent : public ToggleComponent {
public:
    void OnStartFeatureUpdated() override;

protected:
    void DidToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
