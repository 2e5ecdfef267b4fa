#pragma once

#include "engine/Component.h"

namespace warren {

// On a modal that says the backend can't be reached: looks whether it is away on purpose, and tells for how long.
class MaintenanceCheck final : public Component {
public:
    void OnStart() override { StartRoutine(Look()); }

private:
    Routine Look();
};

} // namespace warren
