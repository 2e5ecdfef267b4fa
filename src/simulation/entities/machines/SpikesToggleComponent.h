#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// Raises the spikes when they are switched on, and lowers them when they are switched off.
class SpikesToggleComponent : public ToggleComponent {
public:
    void OnStartFeatureUpdated() override;

protected:
    void DidToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
