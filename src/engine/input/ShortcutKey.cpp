/*
 * Finds the Key for a shortcut: a Latin letter on the label decides first, and otherwise the key's
 * position does.
 */
#include "engine/input/ShortcutKey.h"

#include <SDL2/SDL.h>

namespace warren {

Key ShortcutKeyOf(const SDL_Keysym& key) {
    if (key.sym >= SDLK_a && key.sym <= SDLK_z)
        return static_cast<Key>(static_cast<int>(Key::A) + key.sym - SDLK_a);
    const Key place = static_cast<Key>(key.scancode);
    // A position whose own letter sits elsewhere yields None if its label is another ASCII
    // character, so one letter can't answer to two keys.
    const bool hasItsLetterElsewhere = place >= Key::A && place <= Key::Z && key.sym < 0x80;
    return hasItsLetterElsewhere ? Key::None : place;
}

} // namespace warren
