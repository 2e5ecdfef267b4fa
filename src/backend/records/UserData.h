#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "backend/records/User.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The player's counters and settings on the server.
namespace warren {

enum class TrackingPermissionState : int32_t { NotSeen, Allowed, Denied };

struct UserData {
    Inventory inventory;
    int32_t itemsCount = 0;
    int32_t followingCount = 0;
    int32_t followersCount = 0;
    Item equippedRabbit = DefaultItem(ItemClass::Rabbit);
    OrderedMap<bool> notificationsEnabledByType; // by the number of the NotificationType
    bool batterySaveEnabled = false;
    bool screenShakeEnabled = false;
    bool postProcessingEnabled = true;
    TrackingPermissionState trackingPermissionState = TrackingPermissionState::NotSeen;
    std::optional<int32_t> whitelistRemaining;

    // Enables e-mails, and notifications about followers, news and items.
    UserData();

    static UserData& Current();

    // These events are raised when the current record changes, so that the display is updated.
    static Event<const UserData&>& OnInventoryUpdated();
    static Event<const Item&>& OnEquippedRabbitUpdated();
    static void UpdateInventory(const Inventory& inventory);
    // Adds received whitelist keys to `whitelistRemaining`, because they aren't part of the inventory.
    static void TakeRewards(const std::vector<InventoryRewards::Reward>& rewards);
    static void UpdateEquippedRabbit(Item rabbit);
    static void UpdateEquippedRabbitRing(std::shared_ptr<ItemInfo> ring);
};

struct UserAppData {
    std::string lastActivityDeepLink;
    std::string createAccountModalDisplayedAt; // ISO 8601
    OrderedMap<bool> notificationsEnabledByType;
    int32_t sessionCount = 0;
};

// Adds the members that only this game uses.
struct ZBPUserAppData : UserAppData {
    int32_t publishedLevelsCount = 0;
    bool spectateEnabled = true;
    bool ignoreEditPublishedLevelWarning = false;
    std::string lastCommunityPlayFilter;
    std::vector<std::string> unlockedBuilderItemIds; // purchased or received as a gift

    // Enables notifications of new levels and tips.
    ZBPUserAppData();

    static ZBPUserAppData& Current();

    // Unlocks builder objects for the current player, and raises the event.
    static Event<>& OnBuilderItemsUnlocked();
    static void UnlockBuilderItems(const std::vector<std::string>& ids);
};

// Returns the public data of a player.
ZiduzezoUser ToZiduzezoUser(const User& user, const UserData& userData);

template<> Record<UserData> Describe();
template<> Record<UserAppData> Describe();
template<> Record<ZBPUserAppData> Describe();

} // namespace warren
