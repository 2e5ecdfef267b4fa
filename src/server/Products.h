#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the game sells: the products of the newest published catalogue for the player's version of the game, and locked
// items of the builder. A class product has no contents. It only sets a second price for all products that name it as
// their class product.
namespace warren::Products {

using Product = StoreProductWithClassProduct;

// Products in season, including those that are sold out.
std::vector<Product> OnShow(const Call& call);

// Products that the store sells now.
std::vector<Product> Available(const Call& call);
// Products that the store sells now, and those that are only sold in encounters.
std::vector<Product> AvailableWithVisitors(const Call& call);

// Finds a product by its id, or by its product id, which administrators see. The product may not be for sale now. Empty
// if it isn't published.
std::optional<StoreProduct> Known(Database& data, std::string_view id);

// Whether the product contains anything. Class products don't: they only set a price for other products.
bool HasContents(Database& data, const StoreProduct& product);

// Whether the product is a rabbit or ring of which no copies are left.
bool IsSoldOut(Database& data, const StoreProduct& product);

// Find() and FindByProductId() throw a refusal if the product isn't for sale.
Product Find(const Call& call, std::string_view id);
StoreProduct FindByProductId(const Call& call, std::string_view productId);

// Throws a refusal if the product can be bought only once, and the caller has it already.
void CheckNotOwned(const Call& call, const Player& player, const StoreProduct& product);

// Gives the contents of the product to the player. The caller must save the player. Returns the id of a new rabbit or
// ring; empty for other products.
std::string Grant(const Call& call, Player& player, const StoreProduct& product);

// The id of the builder item that the product unlocks. Empty for other products.
std::string BuilderItemIn(Database& data, std::string_view productId);

} // namespace warren::Products
