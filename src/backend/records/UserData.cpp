#include "backend/records/UserData.h"

#include "engine/Record.h"

#include <initializer_list>

namespace warren {

namespace {

void Enable(OrderedMap<bool>& enabledByType, std::initializer_list<NotificationType> types) {
    for (const NotificationType type : types)
        enabledByType.Append(std::to_string(static_cast<int32_t>(type))) = true;
}

} // namespace

UserData::UserData() {
    using enum NotificationType;
    Enable(notificationsEnabledByType,
           {NewFollowers, NewItems, NewUpdates, Emails, ItemSold, ItemSaleExpired, FollowingItemOnSale});
}

ZBPUserAppData::ZBPUserAppData() {
    Enable(notificationsEnabledByType, {NotificationType::NewLevels, NotificationType::NewTips});
}

template<> Record<UserData> Describe() {
    return {
        {"inventory", &UserData::inventory},
        {"itemsCount", &UserData::itemsCount},
        {"followingCount", &UserData::followingCount},
        {"followersCount", &UserData::followersCount},
        {"equippedRabbit", &UserData::equippedRabbit},
        {"notificationsEnabledByType", &UserData::notificationsEnabledByType},
        {"batterySaveEnabled", &UserData::batterySaveEnabled},
        {"screenShakeEnabled", &UserData::screenShakeEnabled},
        {"postProcessingEnabled", &UserData::postProcessingEnabled},
        {"trackingPermissionState", &UserData::trackingPermissionState},
        {"whitelistRemaining", &UserData::whitelistRemaining},
    };
}

template<> Record<UserAppData> Describe() {
    return {
        {"lastActivityDeepLink", &UserAppData::lastActivityDeepLink},
        {"createAccountModalDisplayedAt", &UserAppData::createAccountModalDisplayedAt},
        {"notificationsEnabledByType", &UserAppData::notificationsEnabledByType},
        {"sessionCount", &UserAppData::sessionCount},
    };
}

template<> Record<ZBPUserAppData> Describe() {
    return {
        RecordOf<UserAppData>(),
        {"publishedLevelsCount", &ZBPUserAppData::publishedLevelsCount},
        {"spectateEnabled", &ZBPUserAppData::spectateEnabled},
        {"ignoreEditPublishedLevelWarning", &ZBPUserAppData::ignoreEditPublishedLevelWarning},
        {"lastCommunityPlayFilter", &ZBPUserAppData::lastCommunityPlayFilter},
    };
}

} // namespace warren
