#include "server/Market.h"

#include "backend/records/Notification.h"
#include "backend/records/PriceExtensions.h"
#include "core/DateTimeExtensions.h"
#include "core/FloatExtensions.h"
#include "engine/RecordJson.h"
#include "server/Items.h"
#include "server/Notifications.h"
#include "server/RateLimits.h"
#include "server/Secrets.h"

#include <chrono>
#include <vector>

namespace warren::Market {

namespace {

// Returns an unsold item to its owner.
void ReturnUnsold(const Call& call, const InventoryItem& item) {
    TakeFromSale(call, item.id);
    Notification notification;
    notification.type = NotificationType::ItemSaleExpired;
    notification.clientData.itemInfo = item.GetItemInfo();
    notification.clientData.price = item.AskingPrice();
    Notifications::Tell(call, item.user, notification);
}

} // namespace

void CountDeal(const Call& call) {
    if (!call.limits.gifts.Try(call.userId))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
}

void TakeFromSale(const Call& call, const std::string& itemId) {
    call.data.Run("UPDATE inventoryItems SET price = NULL, currency = NULL, listedAt = NULL WHERE id = ?", itemId);
}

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
        ReturnUnsold(call, item);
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
