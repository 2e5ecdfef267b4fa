#include "server/Market.h"

#include "backend/records/Notification.h"
#include "backend/records/PriceExtensions.h"
#include "core/DateTimeExtensions.h"
#include "core/FloatExtensions.h"
#include "engine/RecordJson.h"
#include "server/Items.h"
#include "server/Notifications.h"
#include "server/Persons.h"
#include "server/Plays.h"
#include "server/Secrets.h"
#include "server/TryLimits.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

namespace warren::Market {

namespace {

// Of one unit, as the store has it, about.
int64_t GoldFor(CurrencyType currency) {
    return currency == CurrencyType::Gems ? 20 : 1;
}

int64_t InGold(const Price& price) {
    return GoldFor(price.currencyType) * price.amount;
}

// The same. Three of them make one of the next.
int64_t WorthOf(const InventoryItem& item) {
    constexpr int64_t CommonRabbit = 150;
    constexpr int64_t CommonRing = 60;
    int64_t worth = item.itemClass == ItemClass::Ring ? CommonRing : CommonRabbit;
    for (int32_t lower = 0; lower < static_cast<int32_t>(item.sourceInfo->rarity); ++lower)
        worth *= 3;
    return worth;
}

// What whoever buys it for the price gets for nothing.
int64_t GiftIn(const InventoryItem& item, const Price& price) {
    return std::max<int64_t>(WorthOf(item) - InGold(price), 0);
}

// What is a gift in all else that he has for sale. It needs no account of its own: nothing is left of an offer that
// has ended.
int64_t Promised(const Call& call, const std::string& exceptItem) {
    int64_t gold = 0;
    Rows rows = call.data.Select("SELECT id FROM inventoryItems WHERE user = ? AND price IS NOT NULL AND id <> ?",
                                 call.userId, exceptItem);
    while (rows.Next()) {
        const InventoryItem item = Items::Find(call, rows.Text(0));
        gold += GiftIn(item, item.AskingPrice());
    }
    return gold;
}

bool IsKnown(const Call& call, Player& player) {
    constexpr int64_t DaysUntilKnown = 7;
    int64_t& cameAt = player.memory.cameAt;
    if (cameAt != 0 && !player.user.email.empty() && Plays::DaysPlayed(call.data, call.userId) >= DaysUntilKnown)
        cameAt = 0; // for good: the levels that he has won may go
    return cameAt == 0;
}

// Of whoever asks, with all that he has given and promised. Throws a refusal that says what helps.
void CheckHasEarned(const Call& call, const Player& player, int64_t gold) {
    constexpr int64_t EarnedAMinute = 30; // a level with all its gold
    constexpr int64_t EarnedADay = 1000;  // and as much for a start
    const int64_t minutes = (std::time(nullptr) - player.memory.cameAt) / 60 + 1;
    const int64_t minutesNeeded = (gold - 1) / EarnedAMinute + 1;
    const int64_t days = Plays::DaysPlayed(call.data, call.userId);
    const int64_t daysNeeded = (gold - 1) / EarnedADay;
    if (daysNeeded > days)
        throw Refusal{.term = "Errors/TOO_FEW_DAYS_TO_PAY", .detail = std::to_string(daysNeeded - days)};
    if (minutesNeeded > minutes)
        throw Refusal{.term = "Errors/TOO_NEW_TO_PAY", .detail = std::to_string(minutesNeeded - minutes)};
}

// Whom the gifts of whoever asks count for: the other has no name while it is for sale. His account may be a person of
// its own by now, but so are as many as somebody makes in a day.
std::string Between(const Call& call, const std::string& other) {
    return Persons::OfNewcomer(call) + " " + other;
}

void CountAmongNewcomers(const Call& call, const std::string& other, int64_t gold) {
    const std::string between = Between(call, other);
    for (Patience* patience : {&call.limits.gifts, &call.limits.giftsOfDays}) {
        if (!patience->Try(between, gold))
            throw Refusal{.term = "Errors/MUCH_FROM_NEWCOMERS",
                          .detail = std::to_string(patience->TimeToWait(between).count())};
    }
}

void ForgiveAmongNewcomers(const Call& call, int64_t gold) {
    for (Patience* patience : {&call.limits.gifts, &call.limits.giftsOfDays})
        patience->Forgive(Between(call, {}), gold);
}

void TakeFromSale(const Call& call, const std::string& itemId) {
    call.data.Run("UPDATE inventoryItems SET price = NULL, currency = NULL, listedAt = NULL WHERE id = ?", itemId);
}

// Nobody has bought it.
void GiveBack(const Call& call, const InventoryItem& item) {
    TakeFromSale(call, item.id);
    Notification notification;
    notification.type = NotificationType::ItemSaleExpired;
    notification.clientData.itemInfo = item.GetItemInfo();
    notification.clientData.price = item.AskingPrice();
    Notifications::Tell(call, item.user, notification);
}

} // namespace

int32_t FeeOf(int64_t price) {
    return FloatExtensions::CeilToInt(FeeRate * static_cast<float>(price));
}

void Pay(Player& player, const Price& price) {
    if (price.amount < 0 || !CurrencyTypeExtensions::IsSoftCurrency(price.currencyType))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Inventory& inventory = player.data.inventory;
    int32_t& purse = price.currencyType == CurrencyType::Gold ? inventory.gold : inventory.gem;
    if (purse < price.amount)
        throw Refusal{400, "Errors/INSUFFICIENT_FUNDS", RequestError::Code::InsufficientFunds};
    purse -= static_cast<int32_t>(price.amount);
}

void PayAnother(const Call& call, Player& player, const std::string& other, const Price& price) {
    Pay(player, price);
    if (IsKnown(call, player))
        return;
    constexpr int64_t GoldFoundForGem = 100; // players find far less of them than the store would give
    const int64_t gold = price.currencyType == CurrencyType::Gems ? GoldFoundForGem * price.amount : price.amount;
    player.memory.givenToOthers += gold;
    CheckHasEarned(call, player, player.memory.givenToOthers + Promised(call, {}));
    CountAmongNewcomers(call, other, gold);
}

void Offer(const Call& call, Player& player, const InventoryItem& item, const Price& price) {
    const int64_t before = item.IsForSale() ? GiftIn(item, item.AskingPrice()) : 0;
    const int64_t gift = GiftIn(item, price);
    if (gift == before || IsKnown(call, player))
        return;
    if (gift < before) {
        ForgiveAmongNewcomers(call, before - gift);
        return;
    }
    try {
        CheckHasEarned(call, player, player.memory.givenToOthers + Promised(call, item.id) + gift);
        CountAmongNewcomers(call, {}, gift - before);
    } catch (const Refusal&) { // another price helps at once
        throw Refusal{.term = "Errors/TOO_CHEAP",
                      .detail = std::to_string((WorthOf(item) - before - 1) / GoldFor(price.currencyType) + 1)};
    }
}

void MakeRoomForOffer(const Call& call) {
    constexpr int64_t Most = 50;
    int64_t all = 0;
    int64_t own = 0;
    int64_t most = 0;
    std::string oldest; // of whoever offers most, who comes last
    {
        Rows rows = call.data.Select("SELECT inventoryItems.user, count(*) AS offers, id, min(listedAt) AS since "
                                     "FROM room JOIN inventoryItems ON inventoryItems.user = room.user "
                                     "WHERE house = ? AND price IS NOT NULL GROUP BY inventoryItems.user "
                                     "ORDER BY offers, since DESC",
                                     Persons::Of(call, call.userId));
        while (rows.Next()) {
            most = rows.Integer(1);
            oldest = rows.Text(2);
            all += most;
            if (rows.Text(0) == call.userId)
                own = most;
        }
    }
    if (all < Most)
        return;
    if (own == most)
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    GiveBack(call, Items::Find(call, oldest));
}

void Withdraw(const Call& call, const InventoryItem& item) {
    if (!item.IsForSale())
        return;
    TakeFromSale(call, item.id);
    if (Player player = Players::Asking(call); !IsKnown(call, player))
        ForgiveAmongNewcomers(call, GiftIn(item, item.AskingPrice()));
}

void EndOldListings(const Call& call) {
    const std::string oldest =
        DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now() - std::chrono::days(ExpirationDays));
    std::vector<InventoryItem> items;
    {
        Rows rows = call.data.Select("SELECT id FROM inventoryItems WHERE price IS NOT NULL AND listedAt < ?", oldest);
        while (rows.Next())
            items.push_back(Items::Find(call, rows.Text(0)));
    }
    for (const InventoryItem& item : items)
        GiveBack(call, item);
}

void Sell(const Call& call, const std::string& itemId, const std::string& buyerId) {
    const InventoryItem item = Items::Find(call, itemId);
    const Price price = item.AskingPrice();
    TakeFromSale(call, itemId);
    call.data.Run("UPDATE inventoryItems SET user = ? WHERE id = ?", buyerId, itemId);
    Player seller = Players::Load(call, item.user);
    seller.memory.givenToOthers += GiftIn(item, price);
    Players::Save(call, seller);

    SalesItem proceeds;
    proceeds.id = Secrets::NewId();
    proceeds.user = item.user;
    proceeds.itemClass = CurrencyTypeExtensions::ToItemClass(price.currencyType);
    proceeds.initialUses = static_cast<int32_t>(price.amount) - FeeOf(price.amount);
    proceeds.claimableUses = proceeds.initialUses;
    proceeds.itemInfo = item.GetItemInfo();
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", proceeds.id, proceeds.user, ToJson(proceeds));

    Notification notification;
    notification.type = NotificationType::ItemSold;
    notification.targetUser = buyerId;
    notification.clientData.itemInfo = proceeds.itemInfo;
    notification.clientData.price = price;
    Notifications::Tell(call, item.user, notification);
}

} // namespace warren::Market
