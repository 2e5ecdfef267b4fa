#include "backend/records/InventoryCalls.h"

#include "backend/records/Notification.h"
#include "core/DateTimeExtensions.h"
#include "server/Hints.h"
#include "server/Items.h"
#include "server/LevelRecords.h"
#include "server/Market.h"
#include "server/Notifications.h"
#include "server/RandomRewards.h"
#include "server/Router.h"
#include "server/StoredRecord.h"
#include "server/Translations.h"
#include "server/Wardrobe.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <utility>

namespace warren {

namespace {

Inventory GetInventory(Call& call) {
    return Players::LoadCaller(call).data.inventory;
}

// Returns false if the item was already claimed.
bool ClaimOne(const Call& call, Player& player, const std::string& id, ClaimItemResponse& response) {
    Rows row = call.data.Select("SELECT json FROM claims WHERE id = ? AND user = ?", id, call.userId);
    if (!row.Next())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    auto item = FromStored<SalesItem>(row.Text(0));
    if (!item.IsClaimable())
        return false;
    const int32_t quantity = std::exchange(item.claimableUses, 0);
    if (ItemClass::IsItemItemClass(item.itemClass)) {
        Items::HandOver(call, player.user.id, item);
        Items::UpdatePlayer(call, player);
    } else if (item.itemClass == ItemClass::Egg) {
        for (int32_t i = 0; i < quantity; ++i)
            response.eggRewards.push_back(RandomRewards::Draw(call, player));
    } else {
        Players::Give(player, item.itemClass, quantity);
    }
    call.data.Run("UPDATE claims SET json = ? WHERE id = ?", ToJson(item), id);
    return true;
}

ClaimItemResponse ClaimBatch(Call& call, const ClaimBatchRequest& request) {
    Player player = Players::LoadCaller(call);
    ClaimItemResponse response;
    bool isNew = false;
    for (const std::string& id : request.inventoryItemIds)
        isNew |= ClaimOne(call, player, id, response);
    if (!isNew) // another device has claimed the items in the meantime
        response.claimMessage = call.translations.Text("Errors/ALREADY_PURCHASED", call.request.language);
    Players::Save(call, player);
    response.inventory = player.data.inventory;
    response.itemsCount = player.data.itemsCount;
    return response;
}

// Returns "5 gems", for example, or the name of a single item.
std::string NameOf(const Call& call, const SalesItem& item) {
    const std::string& language = call.request.language;
    if (ItemClass::IsItemItemClass(item.itemClass))
        return item.sourceInfo ? call.translations.Name(item.sourceInfo->displayName, language) : std::string();
    std::string noun = item.itemClass;
    std::ranges::transform(noun, noun.begin(), [](unsigned char c) { return std::toupper(c); });
    if (item.initialUses != 1 && item.itemClass != ItemClass::Gold)
        noun += "S";
    return std::to_string(item.initialUses) + " " + call.translations.Text("StoreProduct/" + noun, language);
}

// Returns the message for a claim. Must be called before claiming. Empty for eggs, whose contents are shown separately.
std::string DescribeClaim(const Call& call, const std::string& id) {
    Rows row = call.data.Select("SELECT json FROM claims WHERE id = ? AND user = ?", id, call.userId);
    if (!row.Next())
        return {};
    const auto item = FromStored<SalesItem>(row.Text(0));
    const std::string name = item.itemClass == ItemClass::Egg ? std::string() : NameOf(call, item);
    if (name.empty())
        return {};
    return call.translations.Text("Store/ITEM_CLAIMED_FORMAT", call.request.language, name);
}

ClaimItemResponse ClaimItem(Call& call, const InventoryItemRequest& request) {
    std::string message = DescribeClaim(call, request.inventoryItemId);
    ClaimItemResponse response = ClaimBatch(call, {{request.inventoryItemId}});
    if (response.claimMessage.empty())
        response.claimMessage = std::move(message);
    return response;
}

// Uses up one hint or slow time. Further uses in the same level are free.
void Use(const Call& call, int32_t Inventory::* count, std::string UserLevelData::* usedAt) {
    const std::string& levelId = call.arguments[0];
    UserLevelData record = LevelRecords::OfPlayer(call.data, call.userId, levelId);
    if (!(record.*usedAt).empty())
        return;
    Player player = Players::LoadCaller(call);
    if (player.data.inventory.*count <= 0)
        throw Refusal{412, "Errors/NONE_LEFT"};
    player.data.inventory.*count -= 1;
    Players::Save(call, player);
    record.*usedAt = DateTimeHelper::NowISO8601String();
    call.data.Run("UPDATE userLevelData SET json = ? WHERE id = ?", ToJson(record), record.id);
}

UserLevelReplay UseHint(Call& call) {
    const std::optional<UserLevelReplay> hint = Hints::Find(call, call.arguments[0]);
    if (!hint)
        throw Refusal{400, "Errors/NO_HINT"};
    Use(call, &Inventory::hint, &UserLevelData::hintUsedAt);
    return *hint;
}

UseSlowTimeResponse UseSlowTime(Call& call) {
    LevelRecords::ListedPublished(call, call.arguments[0]); // throws for an unknown level
    Use(call, &Inventory::slowtime, &UserLevelData::slowTimeUsedAt);
    return {Players::LoadCaller(call).data.inventory.slowtime};
}

// Equips a rabbit or a ring. The rabbit's id may be in either member of the request.
bool EquipItem(Call& call, const EquipItemRequest& request) {
    Player player = Players::LoadCaller(call);
    const std::string& rabbitId = request.rabbitInventoryItemId;
    Wardrobe::Wear(call, player, request.inventoryItemId.empty() ? rabbitId : request.inventoryItemId, rabbitId);
    Players::Save(call, player);
    return true;
}

bool UnequipItem(Call& call, const InventoryItemRequest& request) {
    const InventoryItem item = Items::FindOwn(call, request.inventoryItemId);
    Player player = Players::LoadCaller(call);
    Item& worn = player.data.equippedRabbit;
    if (item.itemClass == ItemClass::Ring) {
        Items::TakeOff(call, item.id);
        if (worn.equippedRing && worn.equippedRing->inventoryItemId == item.id)
            worn.equippedRing = nullptr;
    } else if (worn.inventoryItemId == item.id) {
        if (worn.equippedRing)
            Wardrobe::Wear(call, player, worn.equippedRing->inventoryItemId, "");
        else
            worn = DefaultItem(ItemClass::Rabbit);
    }
    Items::UpdatePlayer(call, player);
    Players::Save(call, player);
    return true;
}

bool IsAllowedPrice(const Price& price) {
    constexpr int64_t Lowest = 10;
    const int64_t highest = price.currencyType == CurrencyType::Gems   ? 99'999
                            : price.currencyType == CurrencyType::Gold ? 999'999
                                                                       : 0;
    return price.amount >= Lowest && price.amount <= highest;
}

// Tells the player's followers about an item for sale. They see the notification as long as the item is for sale, with
// its current price.
void TellFollowers(const Call& call, const InventoryItem& item) {
    Notification offer;
    offer.type = NotificationType::FollowingItemOnSale;
    offer.clientData.itemInfo = item.GetItemInfo();
    offer.clientData.itemInfo->equippedRing = nullptr; // the ring isn't sold with the rabbit
    Notifications::TellFollowers(call, std::move(offer));
}

// Offers an item for sale. If the item is already for sale, changes its price.
ListSaleResponse ListSale(Call& call, const ListSaleRequest& request) {
    if (!IsAllowedPrice(request.price))
        throw Refusal{400, "Errors/BAD_REQUEST", RequestError::Code::InvalidPrice};
    const InventoryItem item = Items::FindOwn(call, request.inventoryItemId);
    Market::CountDeal(call);
    Player player = Players::LoadCaller(call);
    Items::TakeOff(call, item.id);
    call.data.Run("UPDATE inventoryItems SET price = ?, currency = ?, listedAt = ? WHERE id = ?", request.price.amount,
                  static_cast<int64_t>(request.price.currencyType), DateTimeHelper::NowISO8601String(), item.id);

    const Item worn = player.data.equippedRabbit;
    Items::UpdatePlayer(call, player);
    Players::Save(call, player);
    if (!item.IsForSale())
        TellFollowers(call, item);
    if (AreFieldsEqual(worn, player.data.equippedRabbit))
        return {};
    return {player.data.equippedRabbit};
}

bool CancelSale(Call& call, const InventoryItemRequest& request) {
    const InventoryItem item = Items::Find(call, request.inventoryItemId);
    if (item.user != call.userId)
        throw Refusal{400, "Errors/ALREADY_SOLD"};
    Market::TakeFromSale(call, item.id);
    return true;
}

} // namespace

void AddInventoryCalls(Router& router) {
    router.Add("GET /inventory", Access::Player, GetInventory);
    router.Add("POST /inventory/v2/claim", Access::Player, ClaimItem, Keep::ForRetries);
    router.Add("POST /inventory/claimBatch", Access::Player, ClaimBatch, Keep::ForRetries);
    router.Add("GET /inventory/useHint/{level}", Access::Player, UseHint);
    router.Add("GET /inventory/useSlowTime/{level}", Access::Player, UseSlowTime);
    router.Add("PUT /inventory/equipItem", Access::Player, EquipItem);
    router.Add("PUT /inventory/unequipItem", Access::Player, UnequipItem);
    router.Add("POST /inventory/listSale", Access::Player, ListSale, Keep::ForRetries);
    router.Add("POST /inventory/cancelSale", Access::Player, CancelSale, Keep::ForRetries);
}

} // namespace warren
