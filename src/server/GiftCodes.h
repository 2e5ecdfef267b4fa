#pragma once

#include "server/Database.h"

#include <string>

// Codes that give a product of the store to the first player who enters them.
namespace warren::GiftCodes {

// Returns a new code. Throws a std::runtime_error if there is no such product, or no copy of it left.
std::string Create(Database& data, const std::string& productId);

} // namespace warren::GiftCodes
