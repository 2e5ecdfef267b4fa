#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/UserData.h"

namespace warren {

// How much the game may ask of the device and of the player's hands.
class PerformancePageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddUserSetting(const char* term, const char* icon, bool UserData::* setting);
};

} // namespace warren
