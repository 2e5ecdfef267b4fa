/*
 * Builds the list of products for sale anew on each call, from published content, and hands out
 * what a product contains. Offered() joins the products of InToolbox() and InCatalogue() and drops
 * those out of season; Find() and FindByProductId() search the result without sold-out products.
 * Known() ignores catalogue, season and game version. CheckNotOwned() must run before Grant(),
 * which looks at neither payment nor earlier purchases, and after which a builder item counts as
 * owned.
 */
#include "server/Products.h"

#include "backend/AppVersion.h"
#include "backend/records/StoreCatalog.h"
#include "engine/OrderedMap.h"
#include "level/BuilderItem.h"
#include "server/Content.h"
#include "server/Items.h"
#include "server/StoreCatalogIndex.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace warren::Products {

namespace {

// The rabbit or ring that the product sells.
const Item* ItemOf(const OrderedMap<Item>& itemById, const StoreProduct& product) {
    // The link is stored in the item, not in the product, so this has to search. The result points
    // into `itemById`, which must outlive it.
    const auto entry = std::ranges::find_if(
        itemById, [&](const auto& idAndItem) { return idAndItem.second.storeProduct == product.id; });
    return entry == itemById.end() ? nullptr : &entry->second;
}

// A request without a version counts as coming from the newest version of the game.
bool IsForGame(std::string_view oldest, std::string_view appVersion) {
    return appVersion.empty() || !IsOlderVersion(appVersion, oldest);
}

// A copy of the product's class product, which sells all products of the class for another price. Has the product's own
// name, because the player chooses the product, not its class. Null if the catalogue has no class product.
std::shared_ptr<StoreProduct> ClassProductOf(const Product& product, const StoreCatalogIndex& catalog,
                                             const OrderedMap<Product>& productById) {
    // Only the id is taken from the product's own reference. Price and other values come from the
    // published record.
    const std::string id = product.itemClassProduct ? product.itemClassProduct->id : std::string();
    const Product* known = productById.Find(id);
    // The class product must be published and also listed in the same catalogue. Otherwise the
    // product has only its own price.
    if (!known || std::ranges::find(catalog.storeProducts, id) == catalog.storeProducts.end())
        return nullptr;
    auto classProduct = std::make_shared<StoreProduct>(*known);
    classProduct->displayName = product.displayName;
    return classProduct;
}

std::vector<Product> InCatalogue(const Call& call) {
    StoreCatalogIndex newest;
    for (const auto& [id, catalog] : Content::All<StoreCatalogIndex>(call.data, ContentKind::StoreCatalog)) {
        const std::string* oldest = catalog.minAppVersionByAppId.Find(StoreCatalog::PuzzleAppId);
        // A catalogue that names no oldest version for this app is open to all versions. If
        // catalogue 8 needs a newer game than the caller's, catalogue 7 is used. Among equal
        // versions, the last one read wins.
        if (catalog.version >= newest.version && (!oldest || IsForGame(*oldest, call.request.appVersion)))
            newest = catalog;
    }
    const auto productById = Content::All<Product>(call.data, ContentKind::StoreProduct);
    std::vector<Product> products;
    for (const std::string& id : newest.storeProducts) {
        // Ids in the catalogue without a published product are skipped. The others keep the order
        // of the catalogue.
        if (const Product* product = productById.Find(id))
            products.emplace_back(*product).itemClassProduct = ClassProductOf(*product, newest, productById);
    }
    return products;
}

// Products that unlock items of the builder. Each costs the item's unlock price, so everything that is locked can be
// bought.
std::vector<Product> InToolbox(Database& data, std::string_view appVersion = {}) {
    std::vector<Product> products;
    for (const auto& [id, item] : Content::All<BuilderItem>(data, ContentKind::BuilderItem)) {
        // Items without a price, or with a free one, aren't locked, so there is nothing to sell.
        // An empty `appVersion` lets items for every version through, which Known() relies on.
        if (!item.unlockPrice || item.unlockPrice->IsFree() || !IsForGame(item.minAppVersion, appVersion))
            continue;
        StoreProduct& product = products.emplace_back();
        // BuilderItemIn() uses this id to get from the product back to the item.
        product.id = item.storeProduct;
        product.itemClass = ItemClass::BuilderItem;
        product.productId = "zb2.builderItem." + item.name;
        product.displayName = item.displayName;
        product.quantity = 1;
        product.price = static_cast<int32_t>(item.unlockPrice->amount);
        product.currencyType = item.unlockPrice->currencyType;
    }
    return products;
}

// Whether a player can buy the product more than once. Rabbits and rings can be sold or merged, so players may want
// another. Free products can be had only once.
bool CanBeBoughtAgain(const StoreProduct& product) {
    // If `isConsumable` is set, it decides for products that cost something. If not, quantifiable
    // products can be bought once, and others again.
    return !product.AskingPrice().IsFree() && product.isConsumable.value_or(!product.IsQuantifiable());
}

bool HasUnlocked(const Player& player, const std::string& builderItemId) {
    const std::vector<std::string>& unlocked = player.appData.unlockedBuilderItemIds;
    return std::ranges::find(unlocked, builderItemId) != unlocked.end();
}

std::vector<Product> Offered(const Call& call, bool withVisitors) {
    const auto itemById = Content::All<Item>(call.data, ContentKind::Item);
    std::vector<Product> products = InToolbox(call.data, call.request.appVersion);
    for (Product& product : InCatalogue(call)) {
        // Quantifiable products, such as gold, belong to no item. They have no season or supply
        // here, and are offered whenever the catalogue lists them.
        if (!product.IsQuantifiable()) {
            const Item* item = ItemOf(itemById, product);
            // A product whose item isn't published is left out too, since there would be nothing
            // to hand over.
            const bool isOffered =
                item && (Items::IsInSeason(*item) || (withVisitors && Items::IsInSeason(*item, ItemPool::Encounter)));
            if (!isOffered)
                continue;
            product.remainingSupply = Items::RemainingSupply(call.data, *item);
            product.expiresAt = Items::EndOfSeason(*item);
        }
        products.push_back(std::move(product));
    }
    return products;
}

std::vector<Product> WithoutSoldOut(std::vector<Product> products) {
    std::erase_if(products, [](const Product& product) { return product.remainingSupply == 0; });
    return products;
}

} // namespace

std::vector<Product> OnShow(const Call& call) {
    return Offered(call, false);
}

std::vector<Product> Available(const Call& call) {
    return WithoutSoldOut(Offered(call, false));
}

std::vector<Product> AvailableWithVisitors(const Call& call) {
    return WithoutSoldOut(Offered(call, true));
}

std::optional<StoreProduct> Known(Database& data, std::string_view id) {
    std::vector<Product> products = InToolbox(data);
    for (const auto& [key, product] : Content::All<Product>(data, ContentKind::StoreProduct))
        products.push_back(product);
    // Compares `id` with all products before trying `productId`, so a match by id wins even if
    // another product earlier in the list has the same text as its product id.
    for (const auto name : {&StoreProduct::id, &StoreProduct::productId}) {
        if (const auto product = std::ranges::find(products, id, name); product != products.end())
            return *product;
    }
    return {};
}

bool HasContents(Database& data, const StoreProduct& product) {
    if (product.itemClass == ItemClass::BuilderItem)
        return !BuilderItemIn(data, product.id).empty();
    // The pointer from ItemOf() is only tested for null, while the temporary map still exists.
    return product.IsQuantifiable() || ItemOf(Content::All<Item>(data, ContentKind::Item), product);
}

bool IsSoldOut(Database& data, const StoreProduct& product) {
    const auto itemById = Content::All<Item>(data, ContentKind::Item);
    const Item* item = ItemOf(itemById, product);
    // Products without an item, such as gold or builder items, never count as sold out.
    return item && Items::RemainingSupply(data, *item) == 0;
}

Product Find(const Call& call, std::string_view id) {
    for (Product& product : AvailableWithVisitors(call)) {
        if (product.id == id)
            return product;
    }
    // Status 400 means that the product exists but isn't offered to this caller now; 404 means
    // that the id is unknown. The error code is the same for both.
    throw Refusal{Known(call.data, id) ? 400 : 404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
}

// Returns only the StoreProduct part, without the class product. Callers that need the class price
// must use Find().
StoreProduct FindByProductId(const Call& call, std::string_view productId) {
    for (Product& product : AvailableWithVisitors(call)) {
        if (product.productId == productId)
            return product;
    }
    throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
}

std::string BuilderItemIn(Database& data, std::string_view productId) {
    for (const auto& [id, item] : Content::All<BuilderItem>(data, ContentKind::BuilderItem)) {
        if (item.storeProduct == productId)
            return id;
    }
    return {};
}

void CheckNotOwned(const Call& call, const Player& player, const StoreProduct& product) {
    // Builder items are looked up in the player's unlocked items, not among the purchases. For
    // other products, an order that hasn't been paid doesn't count as owned. The query is skipped
    // if the product can be bought again.
    const bool isOwned = product.itemClass == ItemClass::BuilderItem
                             ? HasUnlocked(player, BuilderItemIn(call.data, product.id))
                             : !CanBeBoughtAgain(product) &&
                                   call.data
                                       .Select("SELECT 1 FROM purchases WHERE user = ? AND product = ? AND isPaid",
                                               call.userId, product.id)
                                       .Next();
    if (isOwned)
        throw Refusal{400, "Errors/ALREADY_PURCHASED", RequestError::Code::AlreadyPurchased};
}

std::string Grant(const Call& call, Player& player, const StoreProduct& product) {
    if (product.itemClass == ItemClass::BuilderItem) {
        const std::string id = BuilderItemIn(call.data, product.id);
        if (id.empty())
            throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
        // Granting the same builder item twice leaves a single entry in the list.
        if (!HasUnlocked(player, id))
            player.appData.unlockedBuilderItemIds.push_back(id);
        return {};
    }
    if (product.IsQuantifiable()) {
        // A missing quantity counts as one, here and for the copies below.
        Players::Give(player, product.itemClass, product.quantity.value_or(1));
        return {};
    }
    // The map is kept in a variable because `item` points into it during the loop.
    const auto itemById = Content::All<Item>(call.data, ContentKind::Item);
    const Item* item = ItemOf(itemById, product);
    if (!item)
        throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    std::string id;
    // Each copy gets its own id, but only the last is returned: with a quantity of 3, the first
    // two ids aren't reported. A quantity of 0 issues nothing and returns an empty id.
    for (int32_t i = 0; i < product.quantity.value_or(1); ++i)
        id = Items::Issue(call, player.user.id, *item).id;
    Items::UpdatePlayer(call, player);
    return id;
}

} // namespace warren::Products
