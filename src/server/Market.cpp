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
    constexpr int64_t FirstMinutes = 12 * 60;
    constexpr int64_t EarnedAMinute = 30; // a level with all its gold
    constexpr int64_t GoldForGem = 20;    // as the store has it, about
    Pay(player, price);
    PlayerMemory& memory = player.memory;
    const int64_t minutes = (std::time(nullptr) - memory.cameAt) / 60 + 1;
    if (minutes > FirstMinutes)
        return;
    const int64_t gold = price.currencyType == CurrencyType::Gems ? GoldForGem * price.amount : price.amount;
    memory.givenToOthers += gold;
    if (memory.givenToOthers > minutes * EarnedAMinute) {
        const int64_t needed = std::min((memory.givenToOthers - 1) / EarnedAMinute, FirstMinutes) + 1;
        throw Refusal{.term = "Errors/TOO_NEW_TO_PAY", .minutes = needed - minutes};
    }
    const std::string between = Persons::Of(call, player.user.id) + " " + other;
    for (Patience* patience : {&call.limits.gifts, &call.limits.giftsOfHours}) {
        if (!patience->Try(between, gold))
            throw Refusal{.term = "Errors/MUCH_FROM_NEWCOMERS", .minutes = patience->TimeToWait(between).count()};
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
