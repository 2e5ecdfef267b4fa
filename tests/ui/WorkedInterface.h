/*
 * Lets interface tests use keys, controller, mouse and touch the way a player does. PressedDevices
 * collects the input in BeginFrame and hands SDL events to the canvas through onEvent, while the
 * key listeners read the device state. The helpers set a state or push an event and then call
 * Frame, because input takes effect only when a frame runs. A canvas must be open before the first
 * Frame.
 */
#pragma once

#include "ui/Interface.h"
#include "ui/PressedDevices.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

// An interface that tests can control with any device, through system events.
struct WorkedInterface : Interface {
    PressedDevices pressed;
    // Not owned here: the component belongs to the "app" object in the scene. The scene is part of
    // the base class, so it exists before this initializer runs.
    KeyListenerManager* keys = &scene.Create("app").AddComponent<KeyListenerManager>();

    WorkedInterface() {
        keys->ListenTo(pressed.devices);
        // Looks up `canvas` when an event arrives, so events go to the canvas that is open at that
        // time.
        pressed.onEvent = [this](const SDL_Event& event) { canvas->Handle(event); };
    }

    void Frame(float seconds = 1.f / 60) {
        // Refreshed before the input is read, so that the devices know the screen of the current
        // canvas.
        pressed.devices.screen = canvas->GetScreen();
        pressed.BeginFrame();
        RunFrame(seconds);
    }
    // Runs frames for `seconds`. The default is long enough for all animations to end.
    void Wait(float seconds = 0.5f) {
        for (float passed = 0; passed < seconds; passed += 1.f / 60)
            Frame();
    }

    // The key is down for one frame and up for the next, so a second press of the same key is seen
    // as a new one.
    void PressKey(SDL_Scancode key) {
        PressedDevices::Set(key, true);
        Frame();
        PressedDevices::Set(key, false);
        Frame();
    }
    void PressButton(ControllerControl control) {
        pressed.Set(control);
        Frame();
        Frame();
    }
    void ClickMouse(Vector2 position) {
        for (const Uint32 type : {SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event;
            SDL_zero(event); // clears all of it; braces would clear only its first member
            event.type = type;
            const int x = static_cast<int>(position.x * canvas->PixelsPerUnit());
            // Canvas positions grow upwards and SDL's pixels downwards. On a canvas 736 units high
            // with 2 pixels per unit, {100, 700} becomes pixel {200, 72}.
            const int y = static_cast<int>((canvas->Root().Size().y - position.y) * canvas->PixelsPerUnit());
            if (type == SDL_MOUSEMOTION) {
                event.motion.x = x;
                event.motion.y = y;
                event.motion.xrel = 1;
            } else {
                event.button.button = SDL_BUTTON_LEFT;
                event.button.x = x;
                event.button.y = y;
            }
            SDL_PushEvent(&event);
            Frame();
        }
    }
    void Tap(Vector2 position) {
        for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            SDL_Event event;
            SDL_zero(event);
            event.type = type;
            event.tfinger.fingerId = 1;
            // SDL gives finger positions as fractions of the window from 0 to 1, with y growing
            // downwards, so pixels play no part here.
            event.tfinger.x = position.x / canvas->Root().Size().x;
            event.tfinger.y = 1 - position.y / canvas->Root().Size().y;
            SDL_PushEvent(&event);
            Frame();
        }
    }

    std::string SelectedName() const { return canvas->Selected() ? canvas->Selected()->name : "nothing"; }
};

} // namespace warren
