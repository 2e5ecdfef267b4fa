/*
 * Builds a page with a toggle for full screen and one choice for each distinct size among the
 * window's screen modes. The rows hold no values of their own: their getters read the device
 * settings or, while no resolution is stored, the window. A change is recorded as an event,
 * written to the settings, applied and then saved. A subscription shows the page anew when the
 * program reports that full screen was toggled.
 */
#include "app/menu/settings/GraphicsPageContent.h"

#include "backend/records/UserAppSession.h"
#include "backend/records/UserDevice.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Program.h"

#include <set>

namespace warren {

namespace {

std::string SizeOf(const ScreenMode& mode) {
    return std::to_string(mode.width) + "x" + std::to_string(mode.height);
}

// Until the player chooses a resolution, the current size of the window counts as chosen.
bool IsChosen(App& app, const ScreenMode& mode) {
    if (const auto& resolution = app.Device().Settings().resolution)
        return resolution->width == mode.width && resolution->height == mode.height;
    const Window& window = app.GetProgram().GetWindow();
    const float density = window.PixelsPerPoint();
    // Scales the mode by the density before comparing: at a density of 2, a mode of 1280x720
    // matches a window of 2560x1440. The match is exact, so a window between two sizes marks no
    // row.
    return static_cast<float>(window.Width()) == static_cast<float>(mode.width) * density &&
           static_cast<float>(window.Height()) == static_cast<float>(mode.height) * density;
}

} // namespace

void GraphicsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    Program& program = AppOf(*this).GetProgram();
    _fullScreenToggled = ListenWhileAlive(*this, program.OnFullScreenToggled(), [this] { ShowAnew(); });
    rows.AddToggle(
        "Settings/FULL_SCREEN", "ui/icons/graphics", [this] { return !AppOf(*this).Device().Settings().windowed; },
        [this](bool isOn) { OnFullScreenChanged(isOn); });
    AddResolutions();
}

void GraphicsPageContent::AddResolutions() {
    std::set<std::string> sizes; // sizes that have a row; displays list a size once for each refresh rate
    for (const ScreenMode& mode : AppOf(*this).GetProgram().GetWindow().ScreenModes()) {
        // True only on the first pass, so an empty list of modes gives no header either.
        if (sizes.empty())
            rows.AddHeader("Settings/RESOLUTION");
        // `second` is false for a size already in the set, so 1920x1080 at 60 and at 144 gives one
        // row. That row keeps the mode listed first, including its refresh rate.
        if (sizes.insert(SizeOf(mode)).second)
            rows.AddChoice(
                SizeOf(mode), [this, mode] { return IsChosen(AppOf(*this), mode); },
                [this, mode] { OnResolutionChanged(mode); });
    }
}

void GraphicsPageContent::OnFullScreenChanged(bool isFullScreen) const {
    // The event tells whether windowed mode is enabled, the opposite of the toggle: switching full
    // screen on records "false".
    UserAppSession::AddButtonPressEvent("SETTING_WINDOWED", {{"enabled", isFullScreen ? "false" : "true"}});
    AppOf(*this).Device().Settings().windowed = !isFullScreen;
    AppOf(*this).Device().ApplyGraphicsSettings();
    UserDevice::Save();
}

void GraphicsPageContent::OnResolutionChanged(const ScreenMode& mode) const {
    UserAppSession::AddButtonPressEvent("SETTING_RESOLUTION",
                                        {{"resolution", SizeOf(mode) + "@" + std::to_string(mode.refreshRate)}});
    AppOf(*this).Device().Settings().resolution = {mode.width, mode.height, mode.refreshRate};
    AppOf(*this).Device().ApplyGraphicsSettings();
    UserDevice::Save();
    // A choice row sets its mark only when it's configured, so the mark moves only once the page
    // is shown anew.
    ShowAnew();
}

} // namespace warren
