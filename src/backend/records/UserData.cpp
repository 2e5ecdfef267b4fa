/*
 * Holds the inventory, counters and settings of the current player, and tells the rest of the
 * program when parts of them change. The update functions first write to the record from Current()
 * and then raise the matching event, so that handlers find the new state there. TakeRewards()
 * differs, as it changes a count without raising an event. The constructors switch on the default
 * notifications, and the Describe() specialisations name the members and mark those that are
 * Updatable.
 */
#include "backend/records/UserData.h"

#include "backend/records/NotificationType.h"
#include "core/IntExtensions.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

namespace warren {

namespace {

void Enable(OrderedMap<bool>& enabledByType, std::initializer_list<NotificationType> types) {
    // The key is the number of the type in decimal, so a type with the number 3 is stored under
    // "3". Types that aren't passed get no entry, rather than one that is false.
    for (const NotificationType type : types)
        enabledByType.Append(std::to_string(static_cast<int32_t>(type))) = true;
}

} // namespace

UserData::UserData() {
    using enum NotificationType;
    Enable(notificationsEnabledByType,
           {NewFollowers, NewItems, NewUpdates, Emails, ItemSold, ItemSaleExpired, FollowingItemOnSale});
}

UserData& UserData::Current() {
    static PerGame<UserData> current;
    return *current;
}

// The static is created on the first call, so handlers can be added however early in the program
// that happens.
Event<const UserData&>& UserData::OnInventoryUpdated() {
    static PerGame<Event<const UserData&>> event;
    return *event;
}

Event<const Item&>& UserData::OnEquippedRabbitUpdated() {
    static PerGame<Event<const Item&>> event;
    return *event;
}

void UserData::UpdateInventory(const Inventory& inventory) {
    // Replaces the inventory alone. itemsCount and whitelistRemaining keep their values and have
    // to be updated separately.
    Current().inventory = inventory;
    OnInventoryUpdated().Raise(Current());
}

void UserData::TakeRewards(const std::vector<InventoryRewards::Reward>& rewards) {
    // A reference to the member itself, so the assignment in the loop changes the current record.
    std::optional<int32_t>& keys = Current().whitelistRemaining;
    for (const InventoryRewards::Reward& reward : rewards) {
        // An unset count is taken as 0, so two rewards with 3 and 2 initial uses make it 5.
        // Without a key among the rewards it stays unset. The sum is formed in 64 bits, so that it
        // can't overflow before ToInt32() converts it.
        if (reward.inventoryItem && reward.inventoryItem->itemClass == ItemClass::WhitelistKey)
            keys = IntExtensions::ToInt32(int64_t{keys.value_or(0)} + reward.inventoryItem->initialUses);
    }
}

void UserData::UpdateEquippedRabbit(Item rabbit) {
    Current().equippedRabbit = std::move(rabbit);
    // Passes on the stored rabbit, because `rabbit` has been moved from.
    OnEquippedRabbitUpdated().Raise(Current().equippedRabbit);
}

void UserData::UpdateEquippedRabbitRing(std::shared_ptr<ItemInfo> ring) {
    // Keeps the rest of the rabbit. The event is the same as for a new rabbit, so its handlers
    // have to expect that only the ring differs.
    Current().equippedRabbit.equippedRing = std::move(ring);
    OnEquippedRabbitUpdated().Raise(Current().equippedRabbit);
}

ZBPUserAppData& ZBPUserAppData::Current() {
    static PerGame<ZBPUserAppData> current;
    return *current;
}

Event<>& ZBPUserAppData::OnBuilderItemsUnlocked() {
    static PerGame<Event<>> event;
    return *event;
}

void ZBPUserAppData::UnlockBuilderItems(const std::vector<std::string>& ids) {
    std::vector<std::string>& unlocked = Current().unlockedBuilderItemIds;
    for (const std::string& id : ids) {
        // Also catches duplicates within `ids`, because it searches the list that is being
        // extended. If "a" is unlocked, then "a", "b", "b" adds a single "b".
        if (std::ranges::find(unlocked, id) == unlocked.end())
            unlocked.push_back(id);
    }
    // Also raised if all the ids were unlocked before. Only an empty list raises nothing.
    if (!ids.empty())
        OnBuilderItemsUnlocked().Raise();
}

// A plain UserAppData starts without any entries; these two are added only for the derived type.
ZBPUserAppData::ZBPUserAppData() {
    Enable(notificationsEnabledByType, {NotificationType::NewLevels, NotificationType::NewTips});
}

// The counterpart of ZiduzezoUser::ToUser(), which drops the rabbit again. isFollowing stays
// false, because neither argument says anything about it.
ZiduzezoUser ToZiduzezoUser(const User& user, const UserData& userData) {
    ZiduzezoUser view;
    view.id = user.id;
    view.usernameDisplay = user.usernameDisplay;
    view.displayRole = user.displayRole;
    view.confirmedAt = user.confirmedAt;
    view.equippedRabbit = userData.equippedRabbit;
    return view;
}

// Updatable members are settings, which the client changes and sends. All others are changed only by the server.
template<> Record<UserData> Describe() {
    return {
        {"inventory", &UserData::inventory},
        {"itemsCount", &UserData::itemsCount},
        {"followingCount", &UserData::followingCount},
        {"followersCount", &UserData::followersCount},
        {"equippedRabbit", &UserData::equippedRabbit},
        {"notificationsEnabledByType", &UserData::notificationsEnabledByType, Field::Updatable},
        {"batterySaveEnabled", &UserData::batterySaveEnabled, Field::Updatable},
        {"screenShakeEnabled", &UserData::screenShakeEnabled, Field::Updatable},
        {"postProcessingEnabled", &UserData::postProcessingEnabled, Field::Updatable},
        {"trackingPermissionState", &UserData::trackingPermissionState, Field::Updatable},
        {"whitelistRemaining", &UserData::whitelistRemaining},
    };
}

template<> Record<UserAppData> Describe() {
    return {
        {"lastActivityDeepLink", &UserAppData::lastActivityDeepLink},
        {"createAccountModalDisplayedAt", &UserAppData::createAccountModalDisplayedAt, Field::Updatable},
        {"notificationsEnabledByType", &UserAppData::notificationsEnabledByType, Field::Updatable},
        {"sessionCount", &UserAppData::sessionCount},
    };
}

template<> Record<ZBPUserAppData> Describe() {
    return {
        RecordOf<UserAppData>(),
        {"publishedLevelsCount", &ZBPUserAppData::publishedLevelsCount},
        {"spectateEnabled", &ZBPUserAppData::spectateEnabled, Field::Updatable},
        {"ignoreEditPublishedLevelWarning", &ZBPUserAppData::ignoreEditPublishedLevelWarning, Field::Updatable},
        {"lastCommunityPlayFilter", &ZBPUserAppData::lastCommunityPlayFilter},
        {"unlockedBuilderItemIds", &ZBPUserAppData::unlockedBuilderItemIds},
    };
}

} // namespace warren
