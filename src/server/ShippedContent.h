#pragma once

#include "server/Database.h"

namespace warren::ShippedContent {

// Puts what came with the program into the database, where administrators go on from it: kingdom and levels, items and
// products. What they have changed or removed stays as they left it when a newer program brings another version.
//
// Throws when a file is missing or damaged.
void Update(Database& data);

} // namespace warren::ShippedContent
