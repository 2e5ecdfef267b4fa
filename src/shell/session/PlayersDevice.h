#pragma once

namespace warren {

class Interface;
class Program;
struct UserDeviceSettings;

// The player's settings for this device. They are stored by `UserDevice::Save`.
class PlayersDevice {
public:
    PlayersDevice(Program& program, Interface& interface) : _program(program), _interface(interface) {}

    UserDeviceSettings& Settings() const;

    // Applies the settings of the device and the player to sound, controllers and frame rate.
    void ApplyDeviceSettings() const;
    // Applies the settings to the window.
    void ApplyGraphicsSettings() const;

    // Restores the window at the start of the game.
    void RestoreWindow() const;
    // Stores whether the window fills the screen.
    void StoreWindowMode() const;

private:
    Program& _program;
    Interface& _interface;
};

} // namespace warren
