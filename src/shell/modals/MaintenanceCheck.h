#pragma once

#include "engine/Component.h"

namespace warren {

struct ServerStatus;

// Added to the modal that says that the backend can't be reached. Regularly checks whether the backend is under
// maintenance, and shows how long the maintenance takes.
class MaintenanceCheck final : public Component {
public:
    void OnStart() override { StartRoutine(Watch()); }

private:
    Routine Watch();
    void DisplayStatus(const ServerStatus* maintenance);

    bool _isMaintained = false;
};

} // namespace warren
