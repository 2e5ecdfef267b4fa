#pragma once

#include "server/Database.h"

#include <string>

// Each gives a product of the store to the first player who enters it.
namespace warren::GiftCodes {

// Throws a std::runtime_error when there is no such product, or no copy of it that could be kept for the player.
std::string Create(Database& data, const std::string& productId);

} // namespace warren::GiftCodes
