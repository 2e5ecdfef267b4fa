#include "server/Market.h"

#include "backend/records/Notification.h"
#include "backend/records/PriceExtensions.h"
#include "core/DateTimeExtensions.h"
#include "core/FloatExtensions.h"
#include "engine/RecordJson.h"
#include "server/Items.h"
#include "server/Notifications.h"
#include "server/Persons.h"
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

// On which he came to levels that he has won. A script wins as many as it likes within a second, but not on more days.
int64_t DaysPlayed(const Call& call) {
    constexpr int64_t Day = 24 * 60 * 60;
    Rows rows = call.data.Select("SELECT count(DISTINCT openedAt / ?) FROM userLevelData "
                                 "WHERE user = ? AND json ->> 'wonAt' IS NOT NULL",
                                 Day, call.userId);
    return rows.Next() ? rows.Integer(0) : 0;
}

// Of whoever asks, to nobody in particular while the other has no name. Throws a refusal that says what helps.
void CountGift(const Call& call, Player& player, const std::string& other, int64_t gold) {
    constexpr int64_t EarnedAMinute = 30; // a level with all its gold
    constexpr int64_t EarnedADay = 1000;  // and as much for a start
    constexpr int64_t DaysUntilKnown = 7;
    PlayerMemory& memory = player.memory;
    if (memory.cameAt == 0)
        return;
    const int64_t days = DaysPlayed(call);
    if (!player.IsGuest() && days >= DaysUntilKnown) {
        memory.cameAt = 0; // for good: the levels that he has won may go
        return;
    }
    memory.givenToOthers += gold;
    const int64_t minutes = (std::time(nullptr) - memory.cameAt) / 60 + 1;
    const int64_t minutesNeeded = (memory.givenToOthers - 1) / EarnedAMinute + 1;
    const int64_t daysNeeded = (memory.givenToOthers - 1) / EarnedADay;
    if (daysNeeded > days)
        throw Refusal{.term = "Errors/TOO_FEW_DAYS_TO_PAY", .number = daysNeeded - days};
    if (minutesNeeded > minutes)
        throw Refusal{.term = "Errors/TOO_NEW_TO_PAY", .number = minutesNeeded - minutes};
    // His account may be a person of its own by now, but so are as many as somebody makes in a day.
    const std::string between = Persons::OfNewcomer(call) + " " + other;
    for (Patience* patience : {&call.limits.gifts, &call.limits.giftsOfDays}) {
        if (!patience->Try(between, gold))
            throw Refusal{.term = "Errors/MUCH_FROM_NEWCOMERS", .number = patience->TimeToWait(between).count()};
    }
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
    constexpr int64_t GoldFoundForGem = 100; // players find far less of them than the store would give
    CountGift(call, player, other,
              price.currencyType == CurrencyType::Gems ? GoldFoundForGem * price.amount : price.amount);
}

void Offer(const Call& call, Player& player, const InventoryItem& item, const Price& price) {
    const int64_t worth = WorthOf(item);
    const int64_t before = item.IsForSale() ? InGold(item.AskingPrice()) : worth; // what was less counts already
    const int64_t fair = std::min(worth, before);
    if (InGold(price) >= fair)
        return;
    try {
        CountGift(call, player, {}, fair - InGold(price));
    } catch (const Refusal&) { // another price helps at once
        throw Refusal{.term = "Errors/TOO_CHEAP", .number = (fair - 1) / GoldFor(price.currencyType) + 1};
    }
}

void TakeFromSale(const Call& call, const std::string& itemId) {
    call.data.Run("UPDATE inventoryItems SET price = NULL, currency = NULL, listedAt = NULL WHERE id = ?", itemId);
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
    for (const InventoryItem& item : items) {
        TakeFromSale(call, item.id);
        Notification notification;
        notification.type = NotificationType::ItemSaleExpired;
        notification.clientData.itemInfo = item.GetItemInfo();
        notification.clientData.price = item.AskingPrice();
        Notifications::Tell(call, item.user, notification);
    }
}

void Sell(const Call& call, const std::string& itemId, const std::string& buyerId) {
    const InventoryItem item = Items::Find(call, itemId);
    const Price price = item.AskingPrice();
    TakeFromSale(call, itemId);
    call.data.Run("UPDATE inventoryItems SET user = ? WHERE id = ?", buyerId, itemId);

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
