#pragma once

#include "backend/records/Inventory.h"
#include "server/Call.h"

#include <optional>
#include <string>
#include <vector>

// What waits for whoever completes a level pack: for each its own, so that the way there is worth it.
namespace warren::PackPresents {

// What the ids of all that is in it begin with.
std::string IdOf(const std::string& userId, const std::string& packId);

// For a player who has completed it. It is laid there once, and stays what it was when the content changes: whoever has
// claimed it finds it empty.
std::vector<InventoryRewards::Reward> Find(const Call& call, const std::string& packId);

// After he has won or skipped a level: if its pack is complete with it, it stays so whatever comes to that later.
void LayAfterLast(const Call& call, const std::string& levelId);

// What the player hasn't claimed of packs that he can't come to any more.
std::vector<InventoryRewards> OfGonePacks(const Call& call);

// The rabbit or ring that whoever completes it will find, if there is one.
std::optional<ItemInfo> Promised(Database& data, const std::string& packId);

} // namespace warren::PackPresents
