#pragma once

#include "server/Database.h"

// Clears away what nobody comes back for.
namespace warren::Housekeeping {

// Once a day is enough.
void Tidy(Database& data);

} // namespace warren::Housekeeping
