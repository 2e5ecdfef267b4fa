/*
 * Maps notifications and the contents of the notifications page to records. The page gathers
 * claimable items, miscellaneous items and notifications in one response, next to lookup tables
 * for the users and levels involved. The Describe functions take no arguments, so the return type
 * alone tells the specializations apart.
 */
#include "backend/records/Notification.h"

#include "engine/Record.h"

namespace warren {

// ClientData is nested in Notification but has a record of its own, so its members stay separate
// from those that describe the notification itself.
template<> Record<Notification::ClientData> Describe() {
    return {
        {"level", &Notification::ClientData::level},
        {"price", &Notification::ClientData::price},
        {"itemInfo", &Notification::ClientData::itemInfo},
        {"dailyChallengeResult", &Notification::ClientData::dailyChallengeResult},
    };
}

template<> Record<Notification> Describe() {
    return {
        {"createdAt", &Notification::createdAt},
        {"targetUser", &Notification::targetUser},
        {"type", &Notification::type},
        {"clientData", &Notification::clientData},
    };
}

template<> Record<MiscellaneousInfo> Describe() {
    return {
        {"itemInfo", &MiscellaneousInfo::itemInfo},     {"icon", &MiscellaneousInfo::icon},
        {"price", &MiscellaneousInfo::price},           {"text", &MiscellaneousInfo::text},
        {"buttonText", &MiscellaneousInfo::buttonText}, {"action", &MiscellaneousInfo::action},
    };
}

// The members of InventoryItem come first and stay on the same level as "itemInfo" instead of
// being nested under a name.
template<> Record<SalesItem> Describe() {
    return {
        RecordOf<InventoryItem>(),
        {"itemInfo", &SalesItem::itemInfo},
    };
}

// Extends InventoryItem in the same way as SalesItem, so a new member in the record of
// InventoryItem reaches both.
template<> Record<BuilderTipItem> Describe() {
    return {
        RecordOf<InventoryItem>(),
        {"tipperCount", &BuilderTipItem::tipperCount},
    };
}

// Each kind of claimable item has its own list, so a new kind needs a new entry here. The names
// ending in "ById" and "ByLevelId" are for lookups by id. "hasMore" and "oldestCreatedAt" describe
// how far this response reaches, as the notifications may not all fit into one.
template<> Record<GetNotificationsPageContentResponse> Describe() {
    using Response = GetNotificationsPageContentResponse;
    return {
        {"claimableSalesItems", &Response::claimableSalesItems},
        {"claimableRaffleItems", &Response::claimableRaffleItems},
        {"claimableLevelUpItems", &Response::claimableLevelUpItems},
        {"claimablePackPresents", &Response::claimablePackPresents},
        {"claimableBuilderTipItems", &Response::claimableBuilderTipItems},
        {"miscellaneousItems", &Response::miscellaneousItems},
        {"notifications", &Response::notifications},
        {"userById", &Response::userById},
        {"goldFoundCountByLevelId", &Response::goldFoundCountByLevelId},
        {"availableGemsAdProduct", &Response::availableGemsAdProduct},
        {"availableDiscordVerificationProduct", &Response::availableDiscordVerificationProduct},
        {"rabbitRaffle", &GetNotificationsPageContentResponse::rabbitRaffle},
        {"latestNewsUpdateCreatedAt", &Response::latestNewsUpdateCreatedAt},
        {"hasMore", &Response::hasMore},
        {"oldestCreatedAt", &Response::oldestCreatedAt},
    };
}

} // namespace warren
