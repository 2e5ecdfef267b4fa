#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the game sells: the products of the newest catalogue that is published and that the player's game is new enough
// for, and whatever has a price in the builder's toolbox. A product without a rabbit or ring of its own stands for all
// that name it as their class product: each of them can be had at its price, too.
namespace warren::Products {

using Product = StoreProductWithClassProduct;

// What is in season, with how many are left: perhaps none.
std::vector<Product> OnShow(const Call& call);

// All of it that can be had now.
std::vector<Product> Available(const Call& call);
// With what only visitors bring.
std::vector<Product> AvailableWithVisitors(const Call& call);

// Also one that isn't for sale now, and by the product id that administrators see. None when players don't know it.
std::optional<StoreProduct> Known(Database& data, std::string_view id);

// Whether whoever gets it gets anything: some only name what a thing costs in another currency.
bool HasContents(Database& data, const StoreProduct& product);

// A rabbit or ring of which all copies are taken.
bool IsSoldOut(Database& data, const StoreProduct& product);

// Both throw a refusal for what can't be had.
Product Find(const Call& call, std::string_view id);
StoreProduct FindByProductId(const Call& call, std::string_view productId);

// Refuses a second purchase of what one needs only once.
void CheckNotOwned(const Call& call, const Player& player, const StoreProduct& product);

// The player gets what the product stands for; it is for the caller to save him. Of a rabbit or ring that is his now,
// the id; empty for anything else.
std::string Grant(const Call& call, Player& player, const StoreProduct& product);

// The id of the thing that the product unlocks in the builder's toolbox; empty for any other product.
std::string BuilderItemIn(Database& data, std::string_view productId);

} // namespace warren::Products
