#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string_view>
#include <vector>

// What the game sells.
namespace warren::Products {

// All that can be had now, with how many are left.
std::vector<StoreProduct> Available(const Call& call);

// Both throw a refusal for what can't be had.
StoreProduct Find(const Call& call, std::string_view id);
StoreProduct FindByProductId(const Call& call, std::string_view productId);

// Refuses a second purchase of what one needs only once.
void CheckNotOwned(const Call& call, const StoreProduct& product);

// The player gets what the product stands for; it is for the caller to save him.
void Grant(const Call& call, Player& player, const StoreProduct& product);

} // namespace warren::Products
