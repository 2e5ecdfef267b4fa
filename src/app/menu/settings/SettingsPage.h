#pragma once

#include "app/menu/settings/SettingsCells.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

// The base of all settings pages: a list of rows, and a back button to the main settings page. Changes are applied and
// stored immediately.
class SettingsPage : public PulloutPageContent {
public:
    // Overrides must call these first.
    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override { _news.End(); }

protected:
    SettingsRows rows; // fill these in OnCreate()

    void ShowAnew() const;

private:
    Subscription _news;
};

} // namespace warren
