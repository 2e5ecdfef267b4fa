#pragma once

#include "server/Database.h"

namespace warren::ShippedContent {

// Stores the content that ships with the program: the kingdom and its levels, items, products and so on. Administrators
// can edit it. A newer version doesn't overwrite what they have changed or removed.
//
// Throws an exception if a file is missing or damaged.
void Update(Database& data);

} // namespace warren::ShippedContent
