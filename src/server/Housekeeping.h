#pragma once

#include "server/Database.h"

#include <functional>

// Clears away what nobody comes back for.
namespace warren::Housekeeping {

// Once a day is enough. With many players it takes long, and ends early once nobody wants it.
void Tidy(Database& data, const std::function<bool()>& isWanted = {});

} // namespace warren::Housekeeping
