#pragma once

#include "engine/input/Key.h"

struct SDL_Keysym; // NOLINT(readability-identifier-naming)

namespace warren {

// The meaning of a key while Ctrl or Cmd is held. Shortcuts follow the label, so that Ctrl+Z is where the keyboard
// shows Z. On keyboards without Latin letters they follow the position.
Key ShortcutKeyOf(const SDL_Keysym& key);

} // namespace warren
