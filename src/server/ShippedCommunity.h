#pragma once

#include "server/Database.h"

namespace warren::ShippedCommunity {

// Stores the community's first players, with their levels and their ratings. They ship with the program. When a newer
// version changes them, the ratings and wins of real players are kept.
//
// Throws an exception if a file is missing or damaged.
void Update(Database& data);

} // namespace warren::ShippedCommunity
