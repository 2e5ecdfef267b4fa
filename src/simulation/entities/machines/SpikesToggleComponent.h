#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// On raises the spikes, off sinks them.
class SpikesToggleComponent : public ToggleComponent {
protected:
    void DidToggleByEntity(LevelEntity* toggler) override;
};

} // namespace warren
