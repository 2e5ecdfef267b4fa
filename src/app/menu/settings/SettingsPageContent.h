#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/UserDevice.h"

namespace warren {

struct PulloutPageData;

// The main one: the volumes, and the ways to all others.
class SettingsPageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume);
    // Unless the page doesn't exist, or isn't for this player.
    void AddPage(const char* term, const char* icon, const PulloutPageData* page);
};

} // namespace warren
