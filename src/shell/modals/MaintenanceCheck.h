#pragma once

#include "engine/Component.h"

namespace warren {

struct ServerStatus;

// On a modal that says the backend can't be reached: looks now and then whether it is away on purpose, and tells for
// how long.
class MaintenanceCheck final : public Component {
public:
    void OnStart() override { StartRoutine(Watch()); }

private:
    Routine Watch();
    void DisplayStatus(const ServerStatus* maintenance);

    bool _isMaintained = false;
};

} // namespace warren
