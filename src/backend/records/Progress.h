#pragma once

#include "backend/records/Inventory.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// How far a player has come.
namespace warren {

enum class ProgressState : int32_t {
    None,
    Completed,
    GoldCompleted, // with all gold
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
    std::vector<ProgressState> levelPacksProgress; // in the order of the packs
};

struct LevelPackProgress : ContentProgress {
    std::vector<InventoryRewards::Reward> rewards; // for completing it
    std::optional<ItemInfo> promised;              // the rabbit or ring among them, for who is on his way there
    OrderedMap<LevelProgress> levelProgressById;

    bool HasReward() const { return !rewards.empty(); }
    bool HasClaimableReward() const {
        return HasReward() && rewards[0].inventoryItem && rewards[0].inventoryItem->IsClaimable();
    }
};

struct GetKingdomProgressResponse {
    KingdomProgress kingdomProgress;
    OrderedMap<RealmProgress> realmProgressById;
    std::string nextRealmId;    // where the player is at, as long as there is something left to win
    std::string currentLevelId; // to which he comes back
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
