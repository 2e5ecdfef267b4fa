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

// The contents of the notifications page.
namespace warren {

// The subject of a notification. Which members are set depends on the type.
struct NotificationClientData {
    std::optional<Level> level;
    std::optional<Price> price;
    std::optional<ItemInfo> itemInfo;
    std::string dailyChallengeResult;
};

struct Notification {
    using ClientData = NotificationClientData;

    std::string createdAt;  // ISO 8601
    std::string targetUser; // id of the player who caused the notification, such as a new follower
    NotificationType type = NotificationType::NewFollowers;
    ClientData clientData;
};

// A notification whose text comes from the backend.
struct MiscellaneousInfo {
    struct Action {
        static constexpr auto ViewItems = "viewItems"; // opens the player's items
    };

    std::optional<ItemInfo> itemInfo; // if set, the item is shown instead of the icon
    std::string icon;
    std::optional<Price> price;
    std::string text;
    std::string buttonText;
    std::string action;
};

// The proceeds of a sale or the prize of a raffle, which the player can claim.
struct SalesItem : InventoryItem {
    std::optional<ItemInfo> itemInfo;
};

// All tips in one currency that the player has received for levels, and can claim.
struct BuilderTipItem : InventoryItem {
    int32_t tipperCount = 0;
};

struct GetNotificationsPageContentResponse {
    std::vector<SalesItem> claimableSalesItems;
    std::vector<SalesItem> claimableRaffleItems;
    std::vector<LevelUpInfo> claimableLevelUpItems;
    std::vector<BuilderTipItem> claimableBuilderTipItems;
    std::vector<InventoryRewards> claimablePackPresents; // rewards of level packs that don't exist any more
    std::vector<MiscellaneousInfo> miscellaneousItems;
    std::vector<Notification> notifications; // newest first
    OrderedMap<ZiduzezoUser> userById;       // the players mentioned in the notifications
    OrderedMap<int32_t> goldFoundCountByLevelId;
    std::optional<StoreProduct> availableGemsAdProduct;
    std::optional<StoreProduct> availableDiscordVerificationProduct;
    std::optional<Raffle> rabbitRaffle;    // the current raffle
    std::string latestNewsUpdateCreatedAt; // ISO 8601, like oldestCreatedAt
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
