#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/UserDevice.h"

#include <map>

namespace warren {

struct PulloutPageData;

// The main settings page: the volumes, and links to the other settings.
class SettingsPageContent final : public SettingsPage {
public:
    void OnCreate() override;

    // Selects the row that leads to `page`. Used when the player comes back from there.
    void BeginAt(const PulloutPageData* page);

private:
    void AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume);
    // Does nothing if the page doesn't exist, or isn't available to this player.
    void AddPage(const char* term, const char* icon, const PulloutPageData* page);

    std::map<const PulloutPageData*, int> _rowOf;
};

} // namespace warren
