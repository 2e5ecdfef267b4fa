#pragma once

#include "engine/Vector.h"

#include <SDL2/SDL.h>

namespace warren {

// Uses SDL_zero, because braces would only clear the first member of the union.
inline SDL_Event EventOf(Uint32 type) {
    SDL_Event event;
    SDL_zero(event);
    event.type = type;
    return event;
}

inline void PushKey(SDL_Scancode key, bool isDown) {
    SDL_Event event = EventOf(isDown ? SDL_KEYDOWN : SDL_KEYUP);
    event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
    event.key.keysym.scancode = key;
    event.key.keysym.sym = SDL_GetKeyFromScancode(key);
    SDL_PushEvent(&event);
}

// Moves the mouse, or presses or releases one of its buttons. `pixel` counts from the upper left.
inline void PushMouse(Uint32 type, Vector2 pixel, Uint8 button = SDL_BUTTON_LEFT) {
    SDL_Event event = EventOf(type);
    if (type == SDL_MOUSEMOTION) {
        event.motion.x = static_cast<int>(pixel.x);
        event.motion.y = static_cast<int>(pixel.y);
    } else {
        event.button.button = button;
        event.button.x = static_cast<int>(pixel.x);
        event.button.y = static_cast<int>(pixel.y);
    }
    SDL_PushEvent(&event);
}

} // namespace warren
