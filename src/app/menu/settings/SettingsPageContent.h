#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/UserDevice.h"

#include <map>

namespace warren {

struct PulloutPageData;

// The main one: the volumes, and the ways to all others.
class SettingsPageContent final : public SettingsPage {
public:
    void OnCreate() override;

    // Whoever comes back from that page finds the way there chosen.
    void BeginAt(const PulloutPageData* page);

private:
    void AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume);
    // Unless the page doesn't exist, or isn't for this player.
    void AddPage(const char* term, const char* icon, const PulloutPageData* page);

    std::map<const PulloutPageData*, int> _rowOf;
};

} // namespace warren
