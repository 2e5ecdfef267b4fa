#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/LevelUpInfo.h"
#include "backend/records/NotificationType.h"
#include "backend/records/Raffle.h"
#include "backend/records/StoreProduct.h"
#include "backend/records/User.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the notifications page shows.
namespace warren {

// What a notification is about; each kind has its own of these.
struct NotificationClientData {
    std::optional<Level> level;
    std::optional<Price> price;
    std::optional<ItemInfo> itemInfo;
    std::string dailyChallengeResult;
};

struct Notification {
    using ClientData = NotificationClientData;

    std::string createdAt;  // ISO 8601
    std::string targetUser; // id of the other player
    NotificationType type = NotificationType::NewFollowers;
    ClientData clientData;
};

// An entry that the backend words itself.
struct MiscellaneousInfo {
    struct Action {
        static constexpr auto ViewItems = "viewItems"; // opens the player's items
    };

    std::optional<ItemInfo> itemInfo; // shown, or else the icon
    std::string icon;
    std::optional<Price> price;
    std::string text;
    std::string buttonText;
    std::string action;
};

// What a sale or a raffle left for the player to claim.
struct SalesItem : InventoryItem {
    std::optional<ItemInfo> itemInfo;
};

// What players gave for a level of his.
struct BuilderTipItem : InventoryItem {
    int32_t tipperCount = 0;
};

struct GetNotificationsPageContentResponse {
    std::vector<SalesItem> claimableSalesItems;
    std::vector<SalesItem> claimableRaffleItems;
    std::vector<LevelUpInfo> claimableLevelUpItems;
    std::vector<BuilderTipItem> claimableBuilderTipItems;
    std::vector<InventoryRewards> claimablePackPresents; // of packs that aren't there any more
    std::vector<MiscellaneousInfo> miscellaneousItems;
    std::vector<Notification> notifications; // the newest first
    OrderedMap<ZiduzezoUser> userById;       // whom they name
    OrderedMap<int32_t> goldFoundCountByLevelId;
    std::optional<StoreProduct> availableGemsAdProduct;
    std::optional<StoreProduct> availableDiscordVerificationProduct;
    std::optional<Raffle> rabbitRaffle;    // the one that runs
    std::string latestNewsUpdateCreatedAt; // ISO 8601, as below
    bool hasMore = false;
    std::string oldestCreatedAt;
};

template<> Record<Notification::ClientData> Describe();
template<> Record<Notification> Describe();
template<> Record<MiscellaneousInfo> Describe();
template<> Record<SalesItem> Describe();
template<> Record<BuilderTipItem> Describe();
template<> Record<GetNotificationsPageContentResponse> Describe();

} // namespace warren
