#pragma once

#include "engine/input/InputDevices.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

namespace warren {

// Keys and a controller that a test presses, as events of the system.
class PressedDevices {
public:
    InputDevices devices;

    ~PressedDevices() {
        if (_joystick >= 0)
            SDL_JoystickDetachVirtual(_joystick);
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    }

    static void Set(SDL_Scancode key, bool isDown) {
        SDL_Event event{};
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
        SDL_PushEvent(&event);
    }

    void Set(SDL_GameControllerButton button, bool isDown) {
        if (_joystick < 0)
            Attach();
        SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(devices.ActiveController()->id), button, isDown);
    }

    // All that has happened since the last frame.
    void BeginFrame() {
        devices.BeginFrame();
        SDL_Event event;
        while (SDL_PollEvent(&event))
            devices.Handle(event);
    }

private:
    void Attach() {
        _joystick = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
        BeginFrame();
        ASSERT_TRUE(devices.ActiveController());
    }

    int _joystick = -1;
};

} // namespace warren
