#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// Moving ground. A group of grounds hangs on its switch by one of them, which hands the switch on when it goes.
class GroundToggleComponent : public ToggleComponent {
public:
    void UnlinkFromSwitch(LevelEntity& switchEntity) override;
};

} // namespace warren
