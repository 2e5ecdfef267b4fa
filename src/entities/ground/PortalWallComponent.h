#pragma once

#include "entities/ground/PortalComponent.h"

namespace warren {

// A portal in a wall, open exactly while its toggle is on.
class PortalWallComponent : public PortalComponent {
public:
    void OnCreate() override;

    void OpenPortal();
    void ClosePortal();

private:
    void QueueToggleUnless(bool isOn);
};

} // namespace warren
