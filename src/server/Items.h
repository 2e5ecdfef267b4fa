#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Rabbits and rings: who owns and wears them, and how many copies there are.
namespace warren::Items {

// Find() and FindOwn() throw a refusal if the item is gone. FindOwn() also does if the item isn't the caller's.
InventoryItem Find(const Call& call, const std::string& id);
InventoryItem FindOwn(const Call& call, const std::string& id);

// Number of copies that can still be handed out. Empty if there is no limit. Doesn't count those that are reserved for
// unused gift codes.
std::optional<int32_t> RemainingSupply(Database& data, const Item& item);

// The items of a pool that aren't sold out.
std::vector<Item> InPool(const Call& call, ItemPool pool);

// Whether the item is in the pool, and in season now.
bool IsInSeason(const Item& item, ItemPool pool = ItemPool::Store);

// Whether the store sells the item now: it is in season and not sold out.
bool IsAvailable(const Call& call, const Item& item);

// The date on which the item's season ends. Empty if the item is sold all year.
std::string EndOfSeason(const Item& item);

// All published items, by id. Unique ones have a token number.
OrderedMap<Item> Catalogue(Database& data);

// Creates the next copy of an item. The copy has no owner yet. Also uses copies that are reserved for gift codes.
// Throws a refusal if there is none left.
InventoryItem Make(const Call& call, const Item& item);
// Gives a new copy to its first owner.
void HandOver(const Call& call, const std::string& userId, const InventoryItem& copy);

// Creates a copy, and gives it to the player.
InventoryItem Issue(const Call& call, const std::string& userId, const Item& item);

// Makes the player's unique items available again. Call this before the player's account is deleted.
void ReturnUnique(const Call& call, const std::string& userId);

// Separates a ring from its rabbit. `id` is that of the ring or of the rabbit.
void TakeOff(const Call& call, const std::string& id);

// Counts the player's items, and updates the equipped rabbit. Call this when items have changed, before saving the
// player. If the equipped rabbit was sold or is gone, the player gets the default one.
void UpdatePlayer(const Call& call, Player& player);

} // namespace warren::Items
