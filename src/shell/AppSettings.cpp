// What the player has set for this device.

#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "engine/Preferences.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"

namespace warren {

namespace {

constexpr std::string_view WindowKey = "keeps_window";

} // namespace

UserDeviceSettings& App::DeviceSettings() {
    std::optional<UserDeviceSettings>& settings = UserDevice::Current().settings;
    return settings ? *settings : settings.emplace();
}

// An installation that has never kept its window stays with the one that it was opened with: what its record says of
// it was nobody's choice.
void App::OpenAsLeft() {
    Preferences preferences;
    if (preferences.GetBool(WindowKey)) {
        ApplyGraphicsSettings();
    } else {
        KeepWindow();
        preferences.SetBool(WindowKey, true);
    }
}

void App::KeepWindow() {
    DeviceSettings().windowed = !_program.GetWindow().IsFullScreen();
    UserDevice::Save();
}

void App::ApplyGraphicsSettings() {
    const UserDeviceSettings& settings = DeviceSettings();
    Window& window = _program.GetWindow();
    if (settings.resolution)
        window.SetResolution(
            {settings.resolution->width, settings.resolution->height, settings.resolution->refreshRate});
    if (window.IsFullScreen() == settings.windowed)
        window.SetFullScreen(!settings.windowed);
}

void App::ApplyDeviceSettings() {
    const UserDeviceSettings& settings = DeviceSettings();
    const float heard = _program.IsPaused() ? 0.f : 1.f; // nobody wants to hear what he has turned away from
    _interface.Audio().SetMusicVolume(heard * settings.musicVolume);
    _interface.Audio().SetSoundFXVolume(heard * settings.fxVolume);
    _program.Devices().vibrationEnabled = settings.vibrationEnabled;
    _program.SetSavesBattery(UserData::Current().batterySaveEnabled);
}

} // namespace warren
