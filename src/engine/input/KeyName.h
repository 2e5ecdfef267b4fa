#pragma once

#include "engine/input/Key.h"
#include "engine/text/Terms.h"

#include <string>

namespace warren {

// The label of this key on the player's keyboard. The space bar has none, so its name is translated.
std::string NameOfKey(Key key, const Terms& terms);

} // namespace warren
