#pragma once

#include "backend/records/Notification.h"

#include <string>
#include <variant>
#include <vector>

namespace warren {

// The rows of the notifications page, with a type for each kind.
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

// Decides on the rows that the backend's response says nothing about, such as the invitation to sign up.
struct Offers {
    bool canSignUp = false;
    bool hasAdReady = false;
    bool hasCommunity = false; // whether there is a chat server on which players verify their accounts
};

// Returns first the rows with something to do, then the notifications by day, the newest day first. Never empty.
std::vector<Any> Of(const GetNotificationsPageContentResponse& response, const Offers& offers);

} // namespace NotificationRow

} // namespace warren
