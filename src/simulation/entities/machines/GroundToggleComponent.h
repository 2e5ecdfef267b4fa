#pragma once

#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

// Lets a switch toggle moving ground. The switch is linked to only one ground of a group. If that ground is destroyed,
// another ground of the group takes over the link.
class GroundToggleComponent : public ToggleComponent {
public:
    void UnlinkFromSwitch(LevelEntity& switchEntity) override;
};

} // namespace warren
