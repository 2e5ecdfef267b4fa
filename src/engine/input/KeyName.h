#pragma once

#include "engine/input/Key.h"

#include <string>

namespace warren {

// What is printed on the key of the player's keyboard.
std::string NameOfKey(Key key);

} // namespace warren
