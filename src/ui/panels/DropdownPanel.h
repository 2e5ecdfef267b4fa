#pragma once

#include "engine/Component.h"

namespace warren {

class Dropdown;
class NotificationPanel;

// A panel that slides in to let the player choose from a dropdown.
class DropdownPanel final : public Component {
public:
    Dropdown* dropdown = nullptr;
    NotificationPanel* panel = nullptr; // slides this panel in and out

    void OnCreate() override;
};

} // namespace warren
