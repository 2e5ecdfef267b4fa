#pragma once

#include "engine/input/Key.h"

struct SDL_Keysym;

namespace warren {

// What a key means while Ctrl or its like is held. There the letter counts, not the place: Z undoes, wherever a
// keyboard has it. Where no Latin letters are printed, each means that of its place.
Key ShortcutKeyOf(const SDL_Keysym& key);

} // namespace warren
