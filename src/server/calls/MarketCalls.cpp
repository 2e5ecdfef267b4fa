#include "backend/records/InventoryCalls.h"
#include "backend/records/Market.h"
#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "server/Content.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/Raffles.h"
#include "server/Router.h"
#include "server/VisibleText.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <array>
#include <random>
#include <utility>

namespace warren {

namespace {

constexpr int64_t ItemsOnPage = 40;
constexpr size_t MergeSize = 3;

// The rarity of an item that is merged from three of this rarity. Empty for perfect items, and for NFTs, which can't be
// merged.
std::optional<Rarity> RarityAfter(Rarity rarity) {
    constexpr std::array Ascending = {Rarity::Common,    Rarity::Uncommon, Rarity::Rare,   Rarity::Epic,
                                      Rarity::Legendary, Rarity::Mythic,   Rarity::Perfect};
    const auto* const place = std::ranges::find(Ascending, rarity);
    if (place == Ascending.end() || place + 1 == Ascending.end())
        return {};
    return *(place + 1);
}

// The items that can result from merging three of this class and rarity.
std::vector<Item> MergeResults(const Call& call, std::string_view itemClass, Rarity rarity) {
    std::vector<Item> results = Items::InPool(call, ItemPool::Merge);
    const std::optional<Rarity> next = RarityAfter(rarity);
    std::erase_if(results, [&](const Item& item) { return item.itemClass != itemClass || item.rarity != next; });
    return results;
}

// Adds the items of a page to the response. `ids` also contains the first item of the next page, if there is one.
void TakePage(const Call& call, const std::vector<std::string>& ids, int32_t page,
              GetInventoryItemsResponse& response) {
    for (const std::string& id : ids)
        response.result.push_back(Items::Find(call, id));
    if (response.result.size() > ItemsOnPage) {
        response.result.pop_back();
        response.nextPage = page + 1;
    }
    for (const InventoryItem& item : response.result) {
        if (response.userInfoById.Find(item.user))
            continue;
        const User owner = Players::Load(call, item.user).user;
        response.userInfoById.Append(item.user) = {owner.confirmedAt, owner.usernameDisplay, owner.displayRole};
    }
}

// The largest number of the player's items that have the same rarity.
int64_t LargestCountOfOneRarity(const Call& call, const std::string& itemClass, const std::vector<int32_t>& rarities) {
    Rows rows = call.data.Select("SELECT count(*) FROM ownedItems WHERE user = ? AND itemClass = ? AND price IS NULL "
                                 "AND NOT isEquipped AND rarity IN (SELECT value FROM json_each(?)) "
                                 "GROUP BY rarity ORDER BY 1 DESC LIMIT 1",
                                 call.userId, itemClass, ToJson(rarities));
    return rows.Next() ? rows.Integer(0) : 0;
}

// Finds the caller's items that can be merged. Leaves out rarities of which the player has fewer than three.
GetMergeableUserItemsResponse FindMergeable(const Call& call, const GetInventoryItemsRequest& request, int32_t page) {
    const std::string itemClass = request.filter.itemClass.empty() ? "" : request.filter.itemClass[0];
    std::vector<int32_t> rarities;
    for (int32_t rarity = 0; rarity <= static_cast<int32_t>(Rarity::Perfect); ++rarity) {
        if (!MergeResults(call, itemClass, static_cast<Rarity>(rarity)).empty())
            rarities.push_back(rarity);
    }
    GetMergeableUserItemsResponse response;
    response.requiredItemCount = MergeSize;
    Rows rows = call.data.Select("SELECT id FROM "
                                 "(SELECT *, count(*) OVER (PARTITION BY rarity) AS alike FROM ownedItems "
                                 "WHERE user = ? AND itemClass = ? AND price IS NULL AND NOT isEquipped "
                                 "AND rarity IN (SELECT value FROM json_each(?))) "
                                 "WHERE alike >= ? ORDER BY rarity DESC, number LIMIT ? OFFSET ?",
                                 call.userId, itemClass, ToJson(rarities), static_cast<int64_t>(MergeSize),
                                 ItemsOnPage + 1, page * ItemsOnPage);
    std::vector<std::string> ids;
    while (rows.Next())
        ids.push_back(rows.Text(0));
    if (ids.empty() && page == 0)
        response.missingItemCount =
            static_cast<int32_t>(int64_t{MergeSize} - LargestCountOfOneRarity(call, itemClass, rarities));
    TakePage(call, ids, page, response);
    return response;
}

// The items that may match the request, sorted by price or rarity. Rows are only read when the caller asks for them.
Rows Candidates(const Call& call, const GetInventoryItemsRequest& request, bool areForSale) {
    const InventoryItemsFilter& filter = request.filter;
    const std::string name = StringExtensions::ToLower(StringExtensions::Trim(VisibleText(filter.usernameOrAddress)));
    const bool byPrice = request.sort == GetInventoryItemsRequest::Sort::PriceAsc;
    if (!filter.userId.empty() || !name.empty())
        return call.data.Select(
            "SELECT id, itemClass, rarity, price, currency FROM inventoryItems "
            "WHERE user IN (SELECT user FROM names WHERE name = ?2 UNION SELECT ?1 WHERE ?2 IS NULL) "
            "AND (?1 IS NULL OR user = ?1) ORDER BY iif(?3, price, -rarity), number",
            filter.userId, name, byPrice ? 1 : 0);
    if (byPrice && areForSale)
        return call.data.Select("SELECT id, itemClass, rarity, price, currency FROM inventoryItems "
                                "WHERE price IS NOT NULL ORDER BY price, number");
    if (byPrice)
        return call.data.Select("SELECT id, itemClass, rarity, price, currency FROM inventoryItems "
                                "ORDER BY price, number");
    if (areForSale)
        return call.data.Select("SELECT id, itemClass, rarity, price, currency FROM inventoryItems "
                                "WHERE price IS NOT NULL ORDER BY rarity DESC, number");
    return call.data.Select("SELECT id, itemClass, rarity, price, currency FROM inventoryItems "
                            "ORDER BY rarity DESC, number");
}

// Searches the items of all players for the market, or the caller's own items for merging.
GetMergeableUserItemsResponse FindItems(Call& call, const GetInventoryItemsRequest& request) {
    Market::EndOldListings(call);
    const int32_t page = std::clamp(request.page.value_or(0), 0, 1'000'000);
    if (call.Query("mergeable") == "true")
        return FindMergeable(call, request, page);

    const InventoryItemsFilter& filter = request.filter;
    const auto isAmong = [](const auto& wanted, const auto& value) {
        return wanted.empty() || std::ranges::count(wanted, value) > 0;
    };
    // No item is sold for ether, so this filter shows all unique items instead.
    const bool isForEther = std::ranges::count(filter.currency, CurrencyType::Ether) > 0;
    const bool withUnlisted = isAmong(filter.status, ItemFilterStatus::Unlisted);
    Rows rows = Candidates(call, request, !withUnlisted);
    const auto isWanted = [&] {
        const bool isForSale = !rows.Text(3).empty();
        const bool isUnique = static_cast<Rarity>(rows.Integer(2)) == Rarity::NFT;
        return isAmong(filter.itemClass, rows.Text(1)) &&
               (isForSale ? isAmong(filter.status, ItemFilterStatus::Listed) : withUnlisted) &&
               (filter.currency.empty() || (isForEther && isUnique) ||
                (isForSale && isAmong(filter.currency, static_cast<CurrencyType>(rows.Integer(4)))));
    };
    std::vector<std::string> ids;
    for (int64_t before = page * ItemsOnPage; ids.size() <= ItemsOnPage && rows.Next();) {
        if (isWanted() && before-- <= 0)
            ids.push_back(rows.Text(0));
    }
    GetMergeableUserItemsResponse response;
    TakePage(call, ids, page, response);
    return response;
}

// Returns the items that the player doesn't own yet, or all items if the player owns each of them.
std::vector<Item> NotYetOwned(const Call& call, const std::vector<Item>& items) {
    std::vector<Item> missing = items;
    std::erase_if(missing, [&call](const Item& item) {
        return call.data
            .Select("SELECT 1 FROM inventoryItems WHERE user = ? AND itemClass = ? "
                    "AND json ->> '$.sourceInfo.skinName' = ?",
                    call.userId, item.itemClass, item.skinName)
            .Next();
    });
    return missing.empty() ? items : missing;
}

[[noreturn]] void RefuseMerge() {
    throw Refusal{400, "Errors/CANT_MERGE"};
}

// Replaces three items of the same class and rarity by a rarer one.
MergeItemsResponse MergeItems(Call& call, const MergeItemsRequest& request) {
    if (request.inventoryItemIds.size() != MergeSize)
        RefuseMerge();
    const InventoryItem first = Items::FindOwn(call, request.inventoryItemIds[0]);
    const Rarity rarity = first.sourceInfo->rarity;
    const std::vector<Item> results = NotYetOwned(call, MergeResults(call, first.itemClass, rarity));
    if (results.empty())
        RefuseMerge();
    for (const std::string& id : request.inventoryItemIds) {
        // Also throws if the request lists the same item twice, because the item was deleted the first time.
        const InventoryItem item = Items::FindOwn(call, id);
        if (item.itemClass != first.itemClass || item.sourceInfo->rarity != rarity || item.isEquipped ||
            item.IsForSale())
            RefuseMerge();
        call.data.Run("DELETE FROM inventoryItems WHERE id = ?", id);
    }
    std::random_device chance;
    const size_t choice = std::uniform_int_distribution<size_t>(0, results.size() - 1)(chance);
    const InventoryItem made = Items::Issue(call, call.userId, results[choice]);
    Player player = Players::LoadCaller(call);
    Items::UpdatePlayer(call, player);
    Players::Save(call, player);
    return {made.GetItemInfo(), player.data.itemsCount,
            first.itemClass == ItemClass::Rabbit ? Raffles::GiveTicket(call) : 0};
}

UserMarketProduct GetUserMarketProduct(Call& call) {
    Market::EndOldListings(call);
    const InventoryItem item = Items::Find(call, std::string(call.Query("inventoryItem")));
    UserMarketProduct product;
    product.itemClass = item.itemClass;
    product.user = item.user;
    product.inventoryItem = item.id;
    product.itemInfo = item.GetItemInfo();
    product.isEquipped = item.isEquipped;
    product.origin = ListingOrigin::Web2;
    if (item.IsForSale()) {
        product.price = item.AskingPrice();
        product.marketFee = item.universalListing->web2Price->marketFee;
    }
    return product;
}

GetMarketInfoResponse GetMarketInfo(Call&) {
    return {Market::FeeRate, Market::ExpirationDays};
}

} // namespace

void AddMarketCalls(Router& router) {
    router.Add("POST /market/inventoryItems", Access::Player, FindItems);
    router.Add("POST /inventory/mergeItems", Access::Player, MergeItems, Keep::ForRetries);
    router.Add("GET /items/userMarketProduct", Access::Player, GetUserMarketProduct);
    router.Add("GET /items/marketInfo", Access::Player, GetMarketInfo);
}

} // namespace warren
