/*
 * Builds toggles whose changes are applied to the device at once. Battery saving and screen shake
 * belong to the user's data and are sent with the settings, while vibration belongs to the
 * device's settings and is saved through UserDevice. Each handler writes the value first, then
 * applies it, then stores or sends it.
 */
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
        "Settings/VIBRATION", "ui/icons/controller",
        [this] { return AppOf(*this).Device().Settings().vibrationEnabled; },
        [this](bool isOn) {
            AppOf(*this).Device().Settings().vibrationEnabled = isOn;
            AppOf(*this).Device().ApplyDeviceSettings();
            UserDevice::Save();
            MediaOf(*this).playImpact(Impact::Medium); // lets the player feel the new setting
        });
}

// The pointer to a member lets one pair of lambdas serve any bool of UserData. The object itself
// is looked up on each call.
void PerformancePageContent::AddUserSetting(const char* term, const char* icon, bool UserData::* setting) {
    rows.AddToggle(
        term, icon, [setting] { return UserData::Current().*setting; },
        [this, setting](bool isOn) {
            UserData::Current().*setting = isOn;
            AppOf(*this).Device().ApplyDeviceSettings();
            AppOf(*this).Settings().Send();
        });
}

} // namespace warren
