#pragma once

#include "backend/records/Inventory.h"
#include "server/Call.h"

#include <optional>
#include <string>
#include <vector>

// The presents for completing a level pack. Each pack can have its own.
namespace warren::PackPresents {

// The prefix of the ids of all rewards in a player's present for this pack.
std::string IdOf(const std::string& userId, const std::string& packId);

// The present of a pack that the player has completed. It is created at the first call, and doesn't change when
// administrators edit the content. Rewards that were claimed have no claimable uses left.
std::vector<InventoryRewards::Reward> Find(const Call& call, const std::string& packId);

// Call this after the player has won or skipped a level. If that completes the pack, creates its present, which then
// remains even if the pack gets more levels.
void LayAfterLast(const Call& call, const std::string& levelId);

// Unclaimed presents of packs that players can't reach any more.
std::vector<InventoryRewards> OfGonePacks(const Call& call);

// The rabbit or ring in the pack's present. Empty if there is none.
std::optional<ItemInfo> Promised(Database& data, const std::string& packId);

} // namespace warren::PackPresents
