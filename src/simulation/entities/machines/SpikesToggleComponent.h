#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// On raises the spikes, off sinks them.
class SpikesToggleComponent : public ToggleComponent {
public:
    void OnStartFeatureUpdated() override;

protected:
    void DidToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
