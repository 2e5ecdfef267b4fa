#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Rabbits and rings: who owns which, who wears them, and how many there are.
namespace warren::Items {

// Both throw a refusal: when it is gone, and when it isn't that of whoever asks.
InventoryItem Find(const Call& call, const std::string& id);
InventoryItem FindOwn(const Call& call, const std::string& id);

// How many copies can still be handed out; none when that has no limit. One is kept for each gift code that nobody has
// entered yet.
std::optional<int32_t> RemainingSupply(Database& data, const Item& item);

// What the server may hand out there: none that is sold out.
std::vector<Item> InPool(const Call& call, ItemPool pool);

// Whether the store, or else a visitor, shows it now: it is meant for that, and in season.
bool IsInSeason(const Item& item, ItemPool pool = ItemPool::Store);

// Whether it also sells it: it isn't sold out.
bool IsAvailable(const Call& call, const Item& item);

// When the store stops to sell what is in season now; empty for what is sold all year.
std::string EndOfSeason(const Item& item);

// What there is of each, with the number of what there is only once.
OrderedMap<Item> Catalogue(Database& data);

// The next copy, which nobody owns yet, also one that is kept. Throws a refusal when there may be no more.
InventoryItem Make(const Call& call, const Item& item);
void HandOver(const Call& call, const std::string& userId, const InventoryItem& copy);

// Both at once.
InventoryItem Issue(const Call& call, const std::string& userId, const Item& item);

// For a player who leaves: what there is only once can be had again.
void ReturnUnique(const Call& call, const std::string& userId);

// Nobody wears it any more, and it wears no ring.
void TakeOff(const Call& call, const std::string& id);

// To be called whenever items have changed, before the player is saved: counts them again, and looks up what his rabbit
// is now. He wears the usual one when his own is sold or gone.
void UpdatePlayer(const Call& call, Player& player);

} // namespace warren::Items
