#pragma once

#include <string>

namespace warren {

// Whether somebody who knows the player's name and address would soon try it: nothing but digits, or a word that very
// many take, whatever stands around it.
bool IsEasyToGuess(const std::string& password, const std::string& name, const std::string& email);

} // namespace warren
