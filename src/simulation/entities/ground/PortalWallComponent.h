#pragma once

#include "simulation/entities/ground/PortalComponent.h"

namespace warren {

// A portal in a wall, open exactly while its toggle is on.
class PortalWallComponent : public PortalComponent {
public:
    void OnCreate() override;

    // With the toggles of this tick.
    void OpenPortal() { QueueToggleTo(true); }
    void ClosePortal() { QueueToggleTo(false); }

private:
    void QueueToggleTo(bool isOn);
};

} // namespace warren
