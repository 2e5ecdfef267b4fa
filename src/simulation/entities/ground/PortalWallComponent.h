#pragma once

#include "simulation/entities/ground/PortalComponent.h"

namespace warren {

// A portal in a wall. It is open while its toggle is on.
class PortalWallComponent : public PortalComponent {
public:
    void OnCreate() override;

    // Both functions request a toggle, which is carried out at the end of the tick.
    void OpenPortal() { QueueToggleTo(true); }
    void ClosePortal() { QueueToggleTo(false); }

private:
    void QueueToggleTo(bool isOn);
};

} // namespace warren
