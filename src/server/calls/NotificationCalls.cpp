#include "backend/records/Notification.h"
#include "server/EmailLinks.h"
#include "server/GemsForAds.h"
#include "server/Items.h"
#include "server/LevelRecords.h"
#include "server/LevelUps.h"
#include "server/Market.h"
#include "server/Notifications.h"
#include "server/PackPresents.h"
#include "server/Players.h"
#include "server/Raffles.h"
#include "server/Router.h"
#include "server/StoredRecord.h"
#include "server/Translations.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <array>
#include <vector>

namespace warren {

namespace {

constexpr int64_t MostListed = 50;

// Notifications that count as seen when the player opens the page. Those of new items are marked by the store.
constexpr auto SeenWithPage = [] {
    using enum NotificationType;
    return std::array{ItemSold, PlayerBeatScore, LeaderboardRewardEarned, RafflePrize, UnpassableLevelsUnpublished};
}();

std::string NewestNews(const Call& call) {
    Rows rows =
        call.data.Select("SELECT max(json ->> 'createdAt') FROM content WHERE kind = 'news' AND json IS NOT NULL");
    return rows.Next() ? rows.Text(0) : std::string();
}

// Ends raffles and listings whose time is over, so that their notifications exist.
void CatchUp(const Call& call) {
    Raffles::DrawEnded(call);
    Market::EndOldListings(call);
}

std::vector<NotificationType> GetBadges(Call& call) {
    CatchUp(call);
    std::vector<NotificationType> types;
    Rows rows = call.data.Select("SELECT DISTINCT type FROM currentNotifications "
                                 "WHERE user = ? AND isSeen = 0 ORDER BY type",
                                 call.userId);
    while (rows.Next())
        types.push_back(static_cast<NotificationType>(rows.Integer(0)));
    if (NewestNews(call) > Players::LoadCaller(call).memory.newsSeenAt)
        types.push_back(NotificationType::NewsUpdate);
    return types;
}

void MarkPageSeen(const Call& call, const std::string& newestNews) {
    for (const NotificationType type : SeenWithPage)
        Notifications::MarkSeen(call, type);
    EmailLinks::RemoveNews(call);
    Player player = Players::LoadCaller(call);
    if (player.memory.newsSeenAt == newestNews)
        return;
    player.memory.newsSeenAt = newestNews;
    Players::Save(call, player);
}

// Adds sales, prizes and tips that the player can claim. Leaves out the presents of level packs and player levels,
// whose ids begin with the player's id.
void AddClaimable(const Call& call, GetNotificationsPageContentResponse& response) {
    Rows rows = call.data.Select("SELECT json FROM claims WHERE user = ?1 AND json ->> 'claimableUses' > 0 "
                                 "AND instr(id, ?1 || '.') <> 1 ORDER BY number DESC LIMIT ?2",
                                 call.userId, MostListed);
    while (rows.Next()) {
        if (const auto tip = FromStored<BuilderTipItem>(rows.Text(0)); tip.tipperCount > 0) {
            response.claimableBuilderTipItems.push_back(tip);
            continue;
        }
        const auto item = FromStored<SalesItem>(rows.Text(0));
        // claims from sales are money, those from raffles are items
        const bool isPrize = ItemClass::IsItemItemClass(item.itemClass);
        (isPrize ? response.claimableRaffleItems : response.claimableSalesItems).push_back(item);
    }
}

// Shows the item that the player has put up for sale last, if it isn't sold yet. Its button opens all items of the
// player.
void AddOffer(const Call& call, GetNotificationsPageContentResponse& response) {
    const std::string& language = call.request.language;
    Rows rows = call.data.Select("SELECT id FROM inventoryItems "
                                 "WHERE user = ? AND price IS NOT NULL ORDER BY listedAt DESC LIMIT 1",
                                 call.userId);
    if (rows.Next()) {
        const InventoryItem item = Items::Find(call, rows.Text(0));
        response.miscellaneousItems.push_back({.itemInfo = item.GetItemInfo(),
                                               .icon = {},
                                               .price = item.AskingPrice(),
                                               .text = call.translations.Text("Notices/FOR_SALE", language),
                                               .buttonText = call.translations.Text("Notices/VIEW", language),
                                               .action = MiscellaneousInfo::Action::ViewItems});
    }
}

// Adds how much gold the player has already found in the levels of the notifications.
void AddGoldFound(const Call& call, GetNotificationsPageContentResponse& response) {
    for (const Notification& notification : response.notifications) {
        if (!notification.clientData.level)
            continue;
        const std::string& level = notification.clientData.level->id;
        Rows row = call.data.Select("SELECT json FROM userLevelData WHERE user = ? AND level = ?", call.userId, level);
        if (row.Next())
            response.goldFoundCountByLevelId[level] = LevelRecords::CountGold(FromStored<UserLevelData>(row.Text(0)));
    }
}

GetNotificationsPageContentResponse GetPageContent(Call& call) {
    GetNotificationsPageContentResponse response;
    CatchUp(call);
    AddClaimable(call, response);
    response.claimableLevelUpItems = LevelUps::Waiting(call);
    response.claimablePackPresents = PackPresents::OfGonePacks(call);
    AddOffer(call, response);
    response.availableGemsAdProduct = GemsForAds::Offer(Players::LoadCaller(call));
    response.rabbitRaffle = Raffles::Active(call);
    response.latestNewsUpdateCreatedAt = NewestNews(call);
    // A level that was unpublished because it can't be won is listed until its author publishes or deletes it. If there
    // are too many notifications, those of each type take turns, unseen ones first. What isn't listed stays unseen.
    Rows rows = call.data.Select("SELECT json, price, currency, total, iif(isSeen, 0, number) FROM (SELECT *, "
                                 "count(*) OVER () AS total, "
                                 "row_number() OVER (PARTITION BY type ORDER BY isSeen, number DESC) AS place "
                                 "FROM currentNotifications WHERE user = ? AND (type IN (0, 3, 5, 7, 8) OR type = 14 "
                                 "AND EXISTS (SELECT 1 FROM levels WHERE id = subject AND published IS NULL)) "
                                 "ORDER BY isSeen, place, number DESC LIMIT ?) ORDER BY number DESC",
                                 call.userId, MostListed);
    std::vector<int64_t> unseen;
    while (rows.Next()) {
        if (rows.Integer(4) != 0)
            unseen.push_back(rows.Integer(4));
        response.hasMore = rows.Integer(3) > MostListed;
        auto& notification = response.notifications.emplace_back(FromStored<Notification>(rows.Text(0)));
        if (notification.type == NotificationType::FollowingItemOnSale)
            notification.clientData.price = Price{rows.Integer(1), static_cast<CurrencyType>(rows.Integer(2))};
    }
    for (const int64_t number : unseen)
        call.data.Run("UPDATE notifications SET isSeen = 1 WHERE number = ?", number);
    for (const Notification& notification : response.notifications) {
        response.oldestCreatedAt = notification.createdAt;
        const std::string& id = notification.targetUser;
        if (!id.empty() && !response.userById.Find(id))
            response.userById.Append(id) = Players::PublicView(call, Players::Load(call, id));
    }
    AddGoldFound(call, response);
    MarkPageSeen(call, response.latestNewsUpdateCreatedAt);
    return response;
}

} // namespace

void AddNotificationCalls(Router& router) {
    router.Add("GET /notifications/badges", Access::Player, GetBadges);
    router.Add("GET /notifications/pageContent", Access::Player, GetPageContent);
}

} // namespace warren
