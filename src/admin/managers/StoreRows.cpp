/*
 * Turns catalogues and products into the titles, details and order that administrators see in
 * lists. RowOf and the sort key look up a product's item by the product's id in the cache of
 * RemoteItemManager, and a product without a cached item is described by its own fields alone.
 * OfClass filters and sorts the products, and MissingIn builds on it to compare two catalogues.
 */
#include "admin/managers/StoreRows.h"

#include "admin/toolkit/ItemClassNames.h"
#include "backend/items/RemoteItemManager.h"
#include "core/StringExtensions.h"

#include <algorithm>
#include <iterator>
#include <tuple>

namespace warren {

namespace {

std::string PriceOf(const StoreProduct& product) {
    const Price price = product.AskingPrice();
    if (price.IsFree())
        return "free";
    return std::to_string(price.amount) + (price.currencyType == CurrencyType::Gems ? " gems" : " gold");
}

// Builds the detail from left to right and returns early where the rest doesn't apply: just the
// price without a cached item, and no season once the item is sold out.
std::string StateOf(const StoreProduct& product) {
    const Item* item = RemoteItemManager::GetCachedItem(product.id);
    if (!item)
        return PriceOf(product);
    const std::string rarity = std::string(NameOf(item->rarity)) + ", ";
    const auto isIn = [item](ItemPool pool) { return std::ranges::find(item->pools, pool) != item->pools.end(); };
    if (!isIn(ItemPool::Store) && !isIn(ItemPool::Encounter))
        return rarity + "not in the store"; // leaves out the price and the season, which don't matter here
    const std::string state = rarity + PriceOf(product) + (isIn(ItemPool::Store) ? "" : ", only from visitors");
    if (item->initialSupply > 0 && item->remainingSupply == 0)
        return state + ", sold out";
    // A supply of 0 means no limit, so no count is shown. With 100 copies and 60 remaining, this
    // adds ", 40 sold".
    const std::string sold =
        item->initialSupply > 0 ? ", " + std::to_string(item->initialSupply - item->remainingSupply) + " sold" : "";
    const std::string season = !item->availability ? "" : item->IsScheduledForLater() ? ", later" : ", in season";
    return state + sold + season;
}

// The sort key for the list. First come items in season, then items without a season, then items of a later season.
// Unique items and products without an item come last, sorted by currency.
auto PlaceInList(const StoreProduct& product) {
    const Item* item = RemoteItemManager::GetCachedItem(product.id);
    const bool isApart = !item || item->rarity == Rarity::NFT;
    const int season = isApart ? 3 : !item->availability ? 1 : item->IsScheduledForLater() ? 2 : 0;
    // The minus sign puts currencies with higher enum values first. Items that aren't set apart
    // all get 0, so that their names decide.
    const int currency = isApart ? -static_cast<int>(product.currencyType) : 0;
    // Quantifiable products get an empty name, so price and then quantity order them: 10 for a
    // price of 5 comes before 50 for a price of 20.
    const std::string name = product.IsQuantifiable() ? "" : StringExtensions::ToLower(product.displayName);
    return std::tuple(season, currency, name, product.price, product.quantity.value_or(0));
}

} // namespace

std::string TitleOf(const StoreCatalog& catalog) {
    return "Catalogue " + std::to_string(catalog.version);
}

std::string TitleOf(const StoreProduct& product) {
    return product.displayName.empty() ? "(no name yet)" : product.displayName;
}

std::string StateOf(const StoreCatalog& catalog) {
    std::string state = !catalog.IsPublished()        ? "draft"
                        : catalog.unpublished.empty() ? "published"
                                                      : "published, changed since";
    for (const StoreGame& game : StoreGames) {
        // A game without an entry and one with an empty version are both left out of the text.
        const std::string* version = catalog.minAppVersionByAppId.Find(game.id);
        if (version && !version->empty())
            state += std::string(", ") + game.name + " from " + *version;
    }
    return state;
}

// Fills only what is shown. The actions `open`, `moveTo` and `remove` stay empty, so the caller
// has to set those it wants.
AdminRow RowOf(const StoreProduct& product) {
    AdminRow row{.title = TitleOf(product), .detail = StateOf(product)};
    if (const Item* item = RemoteItemManager::GetCachedItem(product.id)) {
        row.rarity = item->rarity;
        // The row holds its own copy of the look and doesn't depend on the cached item afterwards.
        row.figure = *item;
    }
    return row;
}

std::vector<StoreProduct> OfClass(const std::vector<StoreProduct>& all, const std::string& itemClass) {
    std::vector<StoreProduct> products;
    std::ranges::copy_if(all, std::back_inserter(products),
                         [&itemClass](const StoreProduct& product) { return product.itemClass == itemClass; });
    // Products with equal keys keep the order they have in `all`.
    std::ranges::stable_sort(products, {}, PlaceInList);
    return products;
}

// Returns an empty string if nothing is missing. A class that neither catalogue sells isn't
// reported, and the names follow the order of ItemClassNames, in lower case and separated by
// commas.
std::string MissingIn(const StoreCatalog& catalog, const StoreCatalog& before) {
    std::string missing;
    for (const auto& [itemClass, name] : ItemClassNames) {
        if (!OfClass(before.storeProducts, std::string(itemClass)).empty() &&
            OfClass(catalog.storeProducts, std::string(itemClass)).empty())
            missing += (missing.empty() ? "" : ", ") + StringExtensions::ToLower(name);
    }
    return missing;
}

} // namespace warren
