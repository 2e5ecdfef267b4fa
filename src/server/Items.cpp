#include "server/Items.h"

#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"
#include "server/Content.h"
#include "server/Market.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <tuple>
#include <utility>

namespace warren::Items {

namespace {

std::optional<UniversalListing> ListingOf(const InventoryItem& item, const Rows& row) {
    if (row.Text(5).empty())
        return {};
    UniversalListing listing;
    listing.id = item.id;
    listing.origin = ListingOrigin::Web2;
    listing.itemInfo = item.GetItemInfo();
    listing.updatedAt = row.Text(5);
    Web2Price& price = listing.web2Price.emplace();
    price.amount = row.Integer(3);
    price.currencyType = static_cast<CurrencyType>(row.Integer(4));
    price.user = item.user;
    price.marketFee = Market::FeeOf(price.amount);
    return listing;
}

std::chrono::sys_days Today() {
    return std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now());
}

bool IsIn(const DateRange& season, std::chrono::sys_days day) {
    const std::chrono::year_month_day date(day);
    const auto now = std::pair(static_cast<int32_t>(static_cast<unsigned>(date.month())),
                               static_cast<int32_t>(static_cast<unsigned>(date.day())));
    const auto start = std::pair(season.start.month, season.start.day);
    const auto end = std::pair(season.end.month, season.end.day);
    if (start <= end)
        return now >= start && now <= end;
    return now >= start || now <= end; // the season spans New Year
}

// The maximum number of copies. Empty if there is no limit.
std::optional<int32_t> SupplyOf(const Item& item) {
    const int32_t supply = item.rarity == Rarity::NFT ? 1 : item.initialSupply;
    return supply > 0 ? std::optional(supply) : std::nullopt;
}

int64_t CountIssued(Database& data, const Item& item) {
    Rows issued = data.Select("SELECT count FROM issuedItems WHERE item = ?", item.id);
    return issued.Next() ? issued.Integer(0) : 0;
}

// Whether the default rabbit can keep wearing the ring: the ring belongs to the player, isn't for sale, and no other
// rabbit wears it.
bool IsLeftToUsualRabbit(const Call& call, const Player& player, const std::string& ringId) {
    return call.data
        .Select("SELECT 1 FROM inventoryItems WHERE id = ? AND user = ? AND price IS NULL AND rabbit IS NULL", ringId,
                player.user.id)
        .Next();
}

} // namespace

InventoryItem Find(const Call& call, const std::string& id) {
    Rows row = call.data.Select(
        "SELECT id, user, isEquipped, price, currency, listedAt, json FROM ownedItems WHERE id = ?", id);
    if (!row.Next())
        throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    auto item = FromStored<InventoryItem>(row.Text(6));
    item.id = row.Text(0);
    item.user = row.Text(1);
    item.isEquipped = row.Integer(2) != 0;
    if (item.itemClass == ItemClass::Rabbit) {
        Rows ring = call.data.Select("SELECT id FROM inventoryItems WHERE rabbit = ?", item.id);
        if (ring.Next())
            item.equippedRing = std::make_shared<InventoryItem>(Find(call, ring.Text(0)));
    }
    item.universalListing = ListingOf(item, row);
    return item;
}

// Throws a refusal if the player doesn't own the item any more, for example after merging or selling it on another
// device.
InventoryItem FindOwn(const Call& call, const std::string& id) {
    Market::EndOldListings(call);
    if (!call.data.Select("SELECT 1 FROM inventoryItems WHERE id = ? AND user = ?", id, call.userId).Next())
        throw Refusal{404, "Errors/NOT_YOURS_ANY_MORE"};
    return Find(call, id);
}

std::optional<int32_t> RemainingSupply(Database& data, const Item& item) {
    const std::optional<int32_t> supply = SupplyOf(item);
    if (!supply)
        return {};
    Rows promised = data.Select("SELECT count(*) FROM giftCodes WHERE product = ? AND user IS NULL", item.storeProduct);
    promised.Next();
    return static_cast<int32_t>(std::max<int64_t>(*supply - CountIssued(data, item) - promised.Integer(0), 0));
}

std::vector<Item> InPool(const Call& call, ItemPool pool) {
    std::vector<Item> items;
    for (const auto& [id, item] : Content::All<Item>(call.data, ContentKind::Item)) {
        if (std::ranges::count(item.pools, pool) && RemainingSupply(call.data, item) != 0)
            items.push_back(item);
    }
    return items;
}

bool IsInSeason(const Item& item, ItemPool pool) {
    return std::ranges::find(item.pools, pool) != item.pools.end() &&
           (!item.availability || IsIn(*item.availability, Today()));
}

bool IsAvailable(const Call& call, const Item& item) {
    return IsInSeason(item) && RemainingSupply(call.data, item) != 0;
}

std::string EndOfSeason(const Item& item) {
    constexpr int LongestYear = 366;
    for (int days = 1; item.availability && days <= LongestYear; ++days) {
        const std::chrono::sys_days day = Today() + std::chrono::days(days);
        if (!IsIn(*item.availability, day))
            return DateTimeExtensions::ToISO8601String(day);
    }
    return {};
}

OrderedMap<Item> Catalogue(Database& data) {
    auto itemById = Content::All<Item>(data, ContentKind::Item);
    for (auto& [id, item] : itemById) {
        if (item.rarity == Rarity::NFT)
            item.nftTokenId = 1;
    }
    return itemById;
}

InventoryItem Make(const Call& call, const Item& item) {
    const std::optional<int32_t> supply = SupplyOf(item);
    if (supply && CountIssued(call.data, item) >= *supply)
        throw Refusal{400, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    Rows issued = call.data.Select("INSERT INTO issuedItems (item, count) VALUES (?, 1) "
                                   "ON CONFLICT DO UPDATE SET count = count + 1 RETURNING count",
                                   item.id);
    issued.Next();

    InventoryItem copy;
    copy.id = Secrets::NewId();
    copy.itemClass = item.itemClass;
    copy.initialUses = 1;
    copy.storeProduct = item.storeProduct;
    copy.sourceInfo.emplace();
    copy.sourceInfo->skinName = item.skinName;
    copy.sourceInfo->displayName = item.displayName;
    copy.sourceInfo->rarity = item.rarity;
    copy.sourceInfo->numberId = static_cast<int32_t>(issued.Integer(0));
    if (item.rarity == Rarity::NFT)
        copy.sourceInfo->nftTokenId = copy.sourceInfo->numberId;
    return copy;
}

void HandOver(const Call& call, const std::string& userId, const InventoryItem& copy) {
    call.data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) VALUES (?, ?, ?, ?, ?)", copy.id,
                  userId, copy.itemClass, static_cast<int64_t>(copy.sourceInfo->rarity), ToJson(copy));
}

InventoryItem Issue(const Call& call, const std::string& userId, const Item& item) {
    InventoryItem copy = Make(call, item);
    HandOver(call, userId, copy);
    copy.user = userId;
    return copy;
}

void ReturnUnique(const Call& call, const std::string& userId) {
    const auto itemById = Content::All<Item>(call.data, ContentKind::Item);
    Rows rows = call.data.Select("SELECT json FROM inventoryItems WHERE user = ? AND rarity = ?", userId,
                                 static_cast<int64_t>(Rarity::NFT));
    while (rows.Next()) {
        const auto copy = FromStored<InventoryItem>(rows.Text(0));
        for (const auto& [id, item] : itemById) {
            if (item.itemClass == copy.itemClass && item.skinName == copy.sourceInfo->skinName)
                call.data.Run("DELETE FROM issuedItems WHERE item = ?", id);
        }
    }
}

void TakeOff(const Call& call, const std::string& id) {
    call.data.Run("UPDATE inventoryItems SET rabbit = NULL WHERE id = ?1 OR rabbit = ?1", id);
}

void UpdatePlayer(const Call& call, Player& player) {
    Rows count = call.data.Select("SELECT count(*) FROM inventoryItems WHERE user = ?", player.user.id);
    count.Next();
    player.data.itemsCount = static_cast<int32_t>(count.Integer(0));

    const std::string worn = player.data.equippedRabbit.inventoryItemId;
    if (worn.empty()) {
        std::shared_ptr<ItemInfo>& ring = player.data.equippedRabbit.equippedRing;
        if (ring && !IsLeftToUsualRabbit(call, player, ring->inventoryItemId))
            ring = nullptr;
        return;
    }
    const bool isHis =
        call.data
            .Select("SELECT 1 FROM inventoryItems WHERE id = ? AND user = ? AND price IS NULL", worn, player.user.id)
            .Next();
    player.data.equippedRabbit = isHis ? Item(Find(call, worn).GetItemInfo()) : DefaultItem(ItemClass::Rabbit);
}

} // namespace warren::Items
