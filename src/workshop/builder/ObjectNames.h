#pragma once

#include "engine/text/Terms.h"

#include <string>
#include <string_view>

namespace warren {

// What players call something in the toolbox, as a term: many things have only the name of their family.
std::string TermOfObject(const Terms& terms, std::string_view entityName);

// The same in the player's language, as a message names it alone.
std::string NameOfObject(const Terms& terms, std::string_view entityName);

} // namespace warren
