#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/UserData.h"

namespace warren {

// Settings for saving battery, screen shake and vibration.
class PerformancePageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddUserSetting(const char* term, const char* icon, bool UserData::* setting);
};

} // namespace warren
