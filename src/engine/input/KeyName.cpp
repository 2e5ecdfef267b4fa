/*
 * Looks up a key's label in SDL's current keyboard layout, except for the translated Space.
 */
#include "engine/input/KeyName.h"

#include <SDL2/SDL.h>

namespace warren {

std::string NameOfKey(Key key, const Terms& terms) {
    if (key == Key::Space)
        return terms.Get("Keys/SPACE");
    return SDL_GetKeyName(SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(key)));
}

} // namespace warren
