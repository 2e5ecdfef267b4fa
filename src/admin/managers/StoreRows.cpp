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

std::string StateOf(const StoreProduct& product) {
    const Item* item = RemoteItemManager::GetCachedItem(product.id);
    std::string state = PriceOf(product);
    if (!item)
        return state;
    state = std::string(NameOf(item->rarity)) + ", " + state;
    if (item->initialSupply > 0)
        state +=
            ", " + (item->remainingSupply > 0 ? std::to_string(item->initialSupply - item->remainingSupply) + " sold"
                                              : std::string("sold out"));
    if (item->availability)
        state += item->IsScheduledForLater() ? ", later" : ", in season";
    return state;
}

// What is in season comes first, then what is always there, then what comes later, at last what has no item or is the
// only one of its kind. What is counted stands by its price.
auto PlaceInList(const StoreProduct& product) {
    const Item* item = RemoteItemManager::GetCachedItem(product.id);
    const bool isApart = !item || item->rarity == Rarity::NFT;
    const int season = isApart ? 3 : !item->availability ? 1 : item->IsScheduledForLater() ? 2 : 0;
    return std::tuple(season, item ? product.displayName : std::string(), -static_cast<int>(product.currencyType),
                      product.price, product.quantity.value_or(0));
}

} // namespace

std::string TitleOf(const StoreCatalog& catalog) {
    return "Catalogue " + std::to_string(catalog.version);
}

std::string TitleOf(const StoreProduct& product) {
    return product.displayName.empty() ? "(no name yet)" : product.displayName;
}

std::string StateOf(const StoreCatalog& catalog) {
    std::string state = catalog.IsPublished() ? "published" : "draft";
    for (const StoreGame& game : StoreGames) {
        const std::string* version = catalog.minAppVersionByAppId.Find(game.id);
        if (version && !version->empty())
            state += std::string(", ") + game.name + " since " + *version;
    }
    return state;
}

AdminRow RowOf(const StoreProduct& product) {
    AdminRow row{.title = TitleOf(product), .detail = StateOf(product)};
    if (const Item* item = RemoteItemManager::GetCachedItem(product.id)) {
        row.rarity = item->rarity;
        row.figure = *item;
    }
    return row;
}

std::vector<StoreProduct> OfClass(const std::vector<StoreProduct>& all, const std::string& itemClass) {
    std::vector<StoreProduct> products;
    std::ranges::copy_if(all, std::back_inserter(products),
                         [&itemClass](const StoreProduct& product) { return product.itemClass == itemClass; });
    std::ranges::stable_sort(products, {}, PlaceInList);
    return products;
}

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
