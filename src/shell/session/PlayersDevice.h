#pragma once

namespace warren {

class Interface;
class Program;
struct UserDeviceSettings;

// This device as its player has set it, which is kept by `UserDevice::Save`.
class PlayersDevice {
public:
    PlayersDevice(Program& program, Interface& interface) : _program(program), _interface(interface) {}

    UserDeviceSettings& Settings() const;

    // Makes the sound, the controllers and the number of frames follow them, and those of the player.
    void ApplyDeviceSettings() const;
    // Makes the window follow them.
    void ApplyGraphicsSettings() const;

    // At the start: the window as it was left.
    void OpenAsLeft() const;
    // Whether it fills the screen.
    void KeepWindow() const;

private:
    Program& _program;
    Interface& _interface;
};

} // namespace warren
