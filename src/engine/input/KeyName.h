#pragma once

#include "engine/input/Key.h"
#include "engine/text/Terms.h"

#include <string>

namespace warren {

// What is printed on the key of the player's keyboard. Nothing is on the longest one, which has a name in each
// language.
std::string NameOfKey(Key key, const Terms& terms);

} // namespace warren
