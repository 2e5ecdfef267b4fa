/*
 * Connects the stored settings of the device with the window, the sound and the controllers. The
 * Apply methods carry values from the settings to the program, while StoreWindowMode goes the
 * other way and saves. RestoreWindow picks one of these directions, depending on a flag in the
 * preferences.
 */
#include "shell/session/PlayersDevice.h"

#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "core/Device.h"
#include "engine/Preferences.h"
#include "shell/Interface.h"
#include "shell/Program.h"

namespace warren {

namespace {

constexpr std::string_view WindowKey = "keeps_window";

} // namespace

// Creates the settings with default values on first access. The reference points into the current
// device record, so a change through it lasts beyond this run only after UserDevice::Save.
UserDeviceSettings& PlayersDevice::Settings() const {
    std::optional<UserDeviceSettings>& settings = UserDevice::Current().settings;
    return settings ? *settings : settings.emplace();
}

// Restores the size and mode that the window had last. At the very first start, keeps the window as it was opened, and
// stores its mode.
void PlayersDevice::RestoreWindow() const {
    if (Device::IsDesktop())
        Settings().vSync = true;
    Preferences preferences;
    if (preferences.GetBool(WindowKey)) {
        ApplyGraphicsSettings();
    } else {
        StoreWindowMode();
        preferences.SetBool(WindowKey, true);
    }
}

void PlayersDevice::StoreWindowMode() const {
    Settings().windowed = !_program.GetWindow().IsFullScreen();
    UserDevice::Save();
}

void PlayersDevice::ApplyGraphicsSettings() const {
    const UserDeviceSettings& settings = Settings();
    Window& window = _program.GetWindow();
    if (settings.resolution)
        window.SetResolution(
            {settings.resolution->width, settings.resolution->height, settings.resolution->refreshRate});
    // The two flags are opposites, so equal values mean a mismatch. If the window is full screen
    // and `windowed` is true, this leaves full screen; if they differ, nothing is switched.
    if (window.IsFullScreen() == settings.windowed)
        window.SetFullScreen(!settings.windowed);
}

void PlayersDevice::ApplyDeviceSettings() const {
    const UserDeviceSettings& settings = Settings();
    _interface.Audio().SetMusicVolume(settings.musicVolume);
    _interface.Audio().SetSoundFXVolume(settings.fxVolume);
    _program.Devices().vibrationEnabled = settings.vibrationEnabled;
    if (Device::IsDesktop())
        Window::SetVSync(settings.vSync);
    _program.SetSavesBattery(UserData::Current().batterySaveEnabled);
}

} // namespace warren
