#pragma once

#include "server/Database.h"

namespace warren::ShippedCommunity {

// The first players of an empty backend, with the levels that they have built, and how they liked each other's. They
// come with the program, like the kingdom; what their levels earn from then on stays when a newer one brings another
// version.
//
// Throws when a file is missing or damaged.
void Update(Database& data);

} // namespace warren::ShippedCommunity
