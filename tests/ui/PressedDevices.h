#pragma once

#include "core/DebugDevice.h"
#include "engine/input/InputDevices.h"

#include <SDL2/SDL.h>
#include <functional>
#include <optional>

namespace warren {

// Simulates a keyboard and a controller through system events.
class PressedDevices {
public:
    InputDevices devices;
    std::function<void(const SDL_Event&)> onEvent;

    ~PressedDevices() {
        _controller.reset();
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    }

    static void Set(SDL_Scancode key, bool isDown) {
        SDL_Event event;
        SDL_zero(event);
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
        SDL_PushEvent(&event);
    }

    // Presses a button of the controller for one frame.
    void Set(ControllerControl control) {
        if (!_controller) {
            _controller.emplace();
            BeginFrame();
        }
        _controller->SetInput(control);
    }

    // Handles all events since the last frame.
    void BeginFrame() {
        if (_controller)
            _controller->Update();
        devices.BeginFrame();
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (onEvent)
                onEvent(event);
            devices.Handle(event);
        }
    }

private:
    std::optional<DebugDevice> _controller;
};

} // namespace warren
