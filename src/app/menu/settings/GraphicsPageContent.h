#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "engine/Event.h"

namespace warren {

struct ScreenMode;

// Settings for full screen and the resolution.
class GraphicsPageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddResolutions();
    void OnFullScreenChanged(bool isFullScreen) const;
    void OnResolutionChanged(const ScreenMode& mode) const;

    Subscription _fullScreenToggled;
};

} // namespace warren
