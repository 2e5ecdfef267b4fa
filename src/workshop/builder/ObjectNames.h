#pragma once

#include "engine/text/Terms.h"

#include <string>
#include <string_view>

namespace warren {

// The translation key of an object's name, such as "Names/Bomb". Objects without a text of their own share that of
// their family.
std::string TermOfObject(const Terms& terms, std::string_view entityName);

// The kind's name in the player's language, in the form used in messages.
std::string NameOfObject(const Terms& terms, std::string_view entityName);

} // namespace warren
