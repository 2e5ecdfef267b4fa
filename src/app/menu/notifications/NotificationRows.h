#pragma once

#include "backend/records/Notification.h"

#include <string>
#include <variant>
#include <vector>

namespace warren {

// What the notifications page lists: a type for each kind of row.
namespace NotificationRow {

struct Nothing {};
struct SignUp {};
struct News {};
struct UnpassableLevels {};
struct VerifyAccount {
    StoreProduct reward;
};
struct GemsForAd {
    StoreProduct product;
};
struct Day {
    std::string date; // 2024-03-05
};

using Any = std::variant<Nothing, SignUp, News, UnpassableLevels, Day, SalesItem, BuilderTipItem, LevelUpInfo,
                         MiscellaneousInfo, VerifyAccount, GemsForAd, Raffle, Notification, InventoryRewards>;

// What else the player can do now.
struct Offers {
    bool canSignUp = false;
    bool hasAdReady = false;
    bool hasCommunity = false; // where accounts are verified
};

// First what can be done now, then what has happened, the newest day first. There is always a row.
std::vector<Any> Of(const GetNotificationsPageContentResponse& response, const Offers& offers);

} // namespace NotificationRow

} // namespace warren
