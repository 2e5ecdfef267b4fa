#pragma once

#include "app/menu/settings/SettingsCells.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

// What all settings pages have in common: a list of rows, and for those behind the main one the way back there. What a
// row changes counts at once, and is kept at once.
class SettingsPage : public PulloutPageContent {
public:
    // Whoever overrides these calls them first.
    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override { _news.End(); }

protected:
    SettingsRows rows; // to be filled when the page is created

    void ShowAnew() const;

private:
    Subscription _news;
};

} // namespace warren
