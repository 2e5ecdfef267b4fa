#pragma once

#include <string>

namespace warren {

// Whether an attacker who knows the player's name and e-mail address would soon try this password. Ignores digits and
// signs. A password is easy to guess if the rest is empty, a common word, the name or the address.
bool IsEasyToGuess(const std::string& password, const std::string& name, const std::string& email);

} // namespace warren
