#pragma once

#include "app/menu/settings/SettingsCells.h"
#include "backend/records/UserDevice.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

// Volumes, the window and the language. Each change counts at once, and is stored once the player lets go.
class SettingsPageContent final : public PulloutPageContent {
public:
    void OnCreate() override;

private:
    void AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume);
    void AddFullScreen();
    void AddLanguage();

    SettingsRows _rows;
};

} // namespace warren
