#include "app/menu/settings/PerformancePageContent.h"

#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "shell/App.h"
#include "shell/session/SettingsSender.h"

namespace warren {

void PerformancePageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    AddUserSetting("Settings/BATTERY_SAVE", "ui/icons/clock", &UserData::batterySaveEnabled);
    AddUserSetting("Settings/SCREEN_SHAKE", "ui/icons/graphics", &UserData::screenShakeEnabled);
    rows.AddToggle(
        "Settings/VIBRATION", "ui/icons/controller", [] { return App::Instance()->DeviceSettings().vibrationEnabled; },
        [this](bool isOn) {
            App::Instance()->DeviceSettings().vibrationEnabled = isOn;
            App::Instance()->ApplyDeviceSettings();
            UserDevice::Save();
            MediaOf(*this).playImpact(Impact::Medium); // as it feels from now on
        });
}

void PerformancePageContent::AddUserSetting(const char* term, const char* icon, bool UserData::* setting) {
    rows.AddToggle(
        term, icon, [setting] { return UserData::Current().*setting; },
        [setting](bool isOn) {
            UserData::Current().*setting = isOn;
            App::Instance()->ApplyDeviceSettings();
            App::Instance()->Settings().Send();
        });
}

} // namespace warren
