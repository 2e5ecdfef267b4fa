#pragma once

#include "backend/records/Inventory.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The player's progress in the kingdom.
namespace warren {

enum class ProgressState : int32_t {
    None,
    Completed,
    GoldCompleted, // completed, with all gold pieces found
};

struct ContentProgress {
    std::string id;
    std::string name;
    ProgressState progressState = ProgressState::None;
    int32_t goldFoundCount = 0;
    int32_t completedLevelsCount = 0;
};

struct KingdomProgress : ContentProgress {};
struct LevelProgress : ContentProgress {
    bool wasPlayed = false;
};

struct RealmProgress : ContentProgress {
    std::vector<ProgressState> levelPacksProgress; // in the order of the level packs
};

struct LevelPackProgress : ContentProgress {
    std::vector<InventoryRewards::Reward> rewards; // for completing the pack
    std::optional<ItemInfo> promised; // the rabbit or ring that the player will get for completing the pack
    OrderedMap<LevelProgress> levelProgressById;

    bool HasReward() const { return !rewards.empty(); }
    bool HasClaimableReward() const {
        return HasReward() && rewards[0].inventoryItem && rewards[0].inventoryItem->IsClaimable();
    }
};

struct GetKingdomProgressResponse {
    KingdomProgress kingdomProgress;
    OrderedMap<RealmProgress> realmProgressById;
    std::string nextRealmId;    // the realm where the player continues; empty if all is won
    std::string currentLevelId; // the level where the player continues
};

struct GetRealmProgressResponse {
    RealmProgress realmProgress;
    OrderedMap<LevelPackProgress> levelPackProgressById;
};

struct GetKingdomLevelPackProgressResponse {
    LevelPackProgress levelPackProgress;
};

struct GetBuilderLevelPackProgressResponse {
    OrderedMap<int32_t> goldFoundByLevelId;
};

template<> Record<ContentProgress> Describe();
template<> Record<KingdomProgress> Describe();
template<> Record<LevelProgress> Describe();
template<> Record<RealmProgress> Describe();
template<> Record<LevelPackProgress> Describe();
template<> Record<GetKingdomProgressResponse> Describe();
template<> Record<GetRealmProgressResponse> Describe();
template<> Record<GetKingdomLevelPackProgressResponse> Describe();
template<> Record<GetBuilderLevelPackProgressResponse> Describe();

} // namespace warren
