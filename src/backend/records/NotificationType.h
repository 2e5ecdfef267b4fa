#pragma once

#include <cstdint>

namespace warren {

// The numbers are used by the backend and in the stored settings.
enum class NotificationType : int32_t {
    NewFollowers = 0,
    NewItems = 1,
    NewUpdates = 2,
    NewLevels = 3,
    Emails = 4,
    NewTips = 5,
    ItemSold = 6,
    ItemSaleExpired = 7,
    FollowingItemOnSale = 8,
    PlayerBeatScore = 9,
    LeaderboardRewardEarned = 10,
    NewsUpdate = 11,
    StoreSpecialOffer = 12,
    UnpassableLevelsUnpublished = 14,
    RafflePrize = 15,
};

} // namespace warren
