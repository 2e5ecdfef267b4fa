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

// As the store has it, about.
int64_t InGold(const Price& price) {
    constexpr int64_t GoldForGem = 20;
    return price.currencyType == CurrencyType::Gems ? GoldForGem * price.amount : price.amount;
}

// The same. Three of them make one of the next.
int64_t WorthOf(Rarity rarity) {
    constexpr int64_t Common = 150;
    int64_t worth = Common;
    for (int32_t lower = 0; lower < static_cast<int32_t>(rarity); ++lower)
        worth *= 3;
    return worth;
}

// To nobody in particular while the other has no name.
void CountGift(const Call& call, Player& player, const std::string& other, int64_t gold) {
    constexpr int64_t FirstMinutes = 12 * 60;
    constexpr int64_t EarnedAMinute = 30; // a level with all its gold
    PlayerMemory& memory = player.memory;
    const int64_t minutes = (std::time(nullptr) - memory.cameAt) / 60 + 1;
    if (minutes > FirstMinutes)
        return;
    memory.givenToOthers += gold;
    if (memory.givenToOthers > minutes * EarnedAMinute) {
        const int64_t needed = std::min((memory.givenToOthers - 1) / EarnedAMinute, FirstMinutes) + 1;
        throw Refusal{.term = "Errors/TOO_NEW_TO_PAY", .minutes = needed - minutes};
    }
    const std::string between = Persons::Of(call, player.user.id) + " " + other;
    const char* const term = other.empty() ? "Errors/TOO_NEW_TO_PAY" : "Errors/MUCH_FROM_NEWCOMERS";
    for (Patience* patience : {&call.limits.gifts, &call.limits.giftsOfHours}) {
        if (!patience->Try(between, gold))
            throw Refusal{.term = term, .minutes = patience->TimeToWait(between).count()};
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
    CountGift(call, player, other, InGold(price));
}

void Offer(const Call& call, Player& player, const InventoryItem& item, const Price& price) {
    const int64_t gift = WorthOf(item.sourceInfo->rarity) - InGold(price);
    if (gift > 0)
        CountGift(call, player, {}, gift);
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
