#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "engine/Event.h"

namespace warren {

struct ScreenMode;

// Whether the game fills the screen, and how large it is.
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
