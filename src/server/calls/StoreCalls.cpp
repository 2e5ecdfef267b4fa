/*
 * Answers the store's requests. Players read the products on offer, while admins edit catalogues,
 * products and items as drafts through Content. A catalogue is stored as an index that holds only
 * the ids of its products, and Find joins it with the product drafts to form the reply. An item
 * points to its product, not the other way round, so code that needs a product's item scans the
 * item drafts. Calls that edit a catalogue load its index, change it and save it whole;
 * PublishCatalog then publishes the catalogue together with what belongs to it.
 */
#include "backend/records/StoreCatalog.h"
#include "server/Changes.h"
#include "server/Content.h"
#include "server/EditConflicts.h"
#include "server/Products.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/StoreCatalogIndex.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Reads the draft, so admins see changes that aren't published yet. Don't save the result back:
// fields that only Products::Product has, such as `itemClassProduct`, are missing from it.
// UpdateProduct therefore loads the larger type.
StoreProduct FindProduct(const Call& call, std::string_view id) {
    return FromStored<StoreProduct>(Content::FindDraft(call.data, ContentKind::StoreProduct, id).json);
}

StoreCatalogIndex FindIndex(const Call& call, std::string_view id) {
    return FromStored<StoreCatalogIndex>(Content::FindDraft(call.data, ContentKind::StoreCatalog, id).json);
}

// Writes only the index. Changes to the products themselves must be saved separately.
void Save(const Call& call, const StoreCatalogIndex& catalog) {
    Content::Save(call.data, ContentKind::StoreCatalog, catalog.id, ToJson(catalog));
}

// Ids of the catalogue and its products that have unpublished changes. Includes products whose rabbit or ring has
// unpublished changes.
std::vector<std::string> Unpublished(const Call& call, const StoreCatalogIndex& catalog) {
    std::vector<std::string> ids;
    // A changed item yields the id of its product instead of its own. `IS NOT` also holds when
    // `published` is null, so content that was never published counts as changed.
    Rows rows = call.data.Select("SELECT iif(kind = 'item', json ->> 'storeProduct', id) FROM content WHERE kind IN "
                                 "('storeCatalog', 'storeProduct', 'item') AND json IS NOT published");
    while (rows.Next()) {
        const std::string id = rows.Text(0);
        // The query covers the content of all catalogues, so this keeps only the ids that belong
        // to this one.
        if (id == catalog.id || std::ranges::find(catalog.storeProducts, id) != catalog.storeProducts.end())
            ids.push_back(id);
    }
    return ids;
}

// Builds the full catalogue that clients get from the stored index. A field added to both types
// must be copied here, too, or replies will lack it.
StoreCatalog Find(const Call& call, std::string_view id) {
    const StoreCatalogIndex index = FindIndex(call, id);
    StoreCatalog catalog;
    catalog.id = index.id;
    catalog.version = index.version;
    catalog.minAppVersionByAppId = index.minAppVersionByAppId;
    // The time of publication belongs to the draft's entry, not to the index, so it is fetched
    // separately.
    catalog.publishedAt = Content::FindDraft(call.data, ContentKind::StoreCatalog, id).publishedAt;
    // Keeps the order of the index, which is the order in which AddProduct appended the ids.
    for (const std::string& productId : index.storeProducts)
        catalog.storeProducts.push_back(FindProduct(call, productId));
    catalog.unpublished = Unpublished(call, index);
    return catalog;
}

GetStoreResponse GetStore(Call& call) {
    // The commas at both ends make the search match whole names only. For "a,ring" the text is
    // ",a,ring,", which contains ",ring," but not ",rin,". Without the query it is ",,", which
    // matches no named class.
    const std::string wanted = "," + std::string(call.Query("itemClasses")) + ",";
    GetStoreResponse response;
    for (const StoreProduct& product : Products::Available(call)) {
        if (wanted.find("," + product.itemClass + ",") != std::string::npos)
            response.storeProductsByItemClass[product.itemClass].push_back(product);
    }
    return response;
}

// Returns the first rabbit among the available products, so the order of Products::Available
// decides if there are several.
StoreProduct GetEncounterRabbit(Call& call) {
    for (const StoreProduct& product : Products::Available(call)) {
        if (product.itemClass == ItemClass::Rabbit)
            return product;
    }
    throw Refusal{404, "Errors/CONTENT_REMOVED"};
}

std::vector<StoreCatalog> GetCatalogs(Call& call) {
    std::vector<StoreCatalog> catalogs;
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::StoreCatalog))
        catalogs.push_back(Find(call, draft.id));
    return catalogs;
}

StoreCatalog GetCatalog(Call& call) {
    return Find(call, call.arguments[0]);
}

// Gives the new catalogue a version above that of every catalogue draft. If the drafts have
// versions 3 and 7, the new one gets 8.
StoreCatalog CreateCatalog(Call& call) {
    StoreCatalogIndex catalog;
    catalog.id = Secrets::NewId();
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::StoreCatalog))
        catalog.version = std::max(catalog.version, FromStored<StoreCatalogIndex>(draft.json).version);
    catalog.version++;
    Save(call, catalog);
    return Find(call, catalog.id);
}

bool UpdateCatalog(Call& call, const JsonText& changes) {
    StoreCatalogIndex catalog = FindIndex(call, call.arguments[0]);
    // Both sides of the comparison have the form that clients get from Find. The changes are read
    // on top of a copy of the stored state.
    const StoreCatalog stored = Find(call, catalog.id);
    StoreCatalog sent = stored;
    ReadChanges(changes, sent);
    // The result isn't used, so a conflict can only stop the update by an exception. The check
    // must therefore stay ahead of Save.
    EditConflicts::Check(call, stored, sent);
    Content::CheckAmount(sent.version); // must be in the valid range, because each publication adds 1
    // Only the version and the minimum app versions are taken over. The list of products is
    // changed by AddProduct and RemoveProduct, so products in the request don't alter it.
    catalog.version = sent.version;
    catalog.minAppVersionByAppId = sent.minAppVersionByAppId;
    Save(call, catalog);
    return true;
}

// Publishes the catalogue with its products and their items.
StoreCatalog PublishCatalog(Call& call) {
    const StoreCatalogIndex catalog = FindIndex(call, call.arguments[0]);
    for (const std::string& productId : catalog.storeProducts)
        Content::Publish(call.data, ContentKind::StoreProduct, productId);
    // Products don't know their items, so this goes through all item drafts and picks those whose
    // product is in the catalogue.
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::Item)) {
        const auto item = FromStored<Item>(draft.json);
        if (std::ranges::find(catalog.storeProducts, item.storeProduct) != catalog.storeProducts.end())
            Content::Publish(call.data, ContentKind::Item, draft.id);
    }
    // Comes last, after the products and items that the catalogue depends on.
    Content::Publish(call.data, ContentKind::StoreCatalog, catalog.id);
    // Loads the catalogue again, because `catalog` was read before the publication changed the
    // stored version.
    return Find(call, catalog.id);
}

// Removes only the catalogue itself. Its products aren't touched here; DeleteProduct handles those
// one by one.
bool DeleteCatalog(Call& call) {
    Content::Remove(call.data, ContentKind::StoreCatalog, call.arguments[0]);
    return true;
}

// Checks the quantity as well as the price. A missing quantity counts as 1. For products that
// aren't quantifiable, 100 copies pass and 101 are refused.
void CheckPrice(const StoreProduct& product) {
    constexpr int32_t MaxWearables = 100; // few, because each copy is created separately, which blocks the database
    Content::CheckAmount(product.price);
    Content::CheckAmount(product.quantity.value_or(1), 1);
    if (!product.IsQuantifiable() && product.quantity.value_or(1) > MaxWearables)
        throw Refusal{400, "Errors/NUMBER_RANGE"};
}

// Creates a product. If it is a rabbit or ring, also creates its item, because there is no other call for that.
StoreProduct CreateProduct(Call& call, const JsonText& sent) {
    // The loaded index isn't used, and the new product isn't entered in it. That takes a separate
    // AddProduct call.
    FindIndex(call, call.arguments[0]);
    StoreProduct product;
    ReadChanges(sent, product);
    CheckPrice(product);
    // Set after the request was read, so that an id sent by the client is overwritten.
    product.id = Secrets::NewId();
    Content::Save(call.data, ContentKind::StoreProduct, product.id, ToJson(product));
    if (product.itemClass == ItemClass::Rabbit || product.itemClass == ItemClass::Ring) {
        Item item;
        item.id = Secrets::NewId();
        item.itemClass = product.itemClass;
        // This is the only link between the two records. Unpublished, PublishCatalog and
        // WithdrawItem all find the item through it.
        item.storeProduct = product.id;
        item.displayName = product.displayName;
        item.pools = {ItemPool::Store, ItemPool::Encounter};
        Content::Save(call.data, ContentKind::Item, item.id, ToJson(item));
    }
    return product;
}

bool AddProduct(Call& call) {
    StoreCatalogIndex catalog = FindIndex(call, call.arguments[0]);
    FindProduct(call, call.arguments[1]);
    // Erasing first keeps each id unique. Adding a product that is already listed moves it to the
    // end: adding a to a, b, c gives b, c, a.
    std::erase(catalog.storeProducts, call.arguments[1]);
    catalog.storeProducts.push_back(call.arguments[1]);
    Save(call, catalog);
    return true;
}

// Works on its own copy of the index and saves it only if the product was listed. DeleteProduct
// can thus call it for every catalogue without rewriting the others.
void RemoveFrom(const Call& call, StoreCatalogIndex catalog, const std::string& productId) {
    if (std::erase(catalog.storeProducts, productId))
        Save(call, catalog);
}

bool RemoveProduct(Call& call) {
    RemoveFrom(call, FindIndex(call, call.arguments[0]), call.arguments[1]);
    return true;
}

std::vector<StoreProduct> GetProducts(Call& call) {
    std::vector<std::string> known;
    // Leaves out products that the given catalogue already has. Without the query, `known` stays
    // empty and nothing is left out.
    if (const std::string_view catalogId = call.Query("filterOutCatalogId"); !catalogId.empty())
        known = FindIndex(call, catalogId).storeProducts;
    std::vector<StoreProduct> products;
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::StoreProduct)) {
        auto product = FromStored<StoreProduct>(draft.json);
        // Without an "itemClass" query, only products with an empty class would match, so callers
        // have to name one.
        if (product.itemClass == call.Query("itemClass") && std::ranges::find(known, product.id) == known.end())
            products.push_back(std::move(product));
    }
    return products;
}

StoreProduct GetProduct(Call& call) {
    return FindProduct(call, call.arguments[0]);
}

StoreProduct UpdateProduct(Call& call, const UpdateStoreProductRequest& sent) {
    const std::string& id = sent.storeProduct.id;
    CheckPrice(sent.storeProduct);
    auto product = FromStored<Products::Product>(Content::FindDraft(call.data, ContentKind::StoreProduct, id).json);
    // Has the same form as the request, so that the two can be compared. The stored item is only
    // loaded if the client sent one.
    UpdateStoreProductRequest stored{static_cast<const StoreProduct&>(product), {}};
    if (sent.item)
        stored.item = FromStored<Item>(Content::FindDraft(call.data, ContentKind::Item, sent.item->id).json);
    EditConflicts::Check(call, stored, sent);
    static_cast<StoreProduct&>(product) = sent.storeProduct; // keeps `itemClassProduct`, which the client doesn't send
    Content::Save(call.data, ContentKind::StoreProduct, id, ToJson(product));
    if (sent.item) {
        Content::CheckAmount(sent.item->initialSupply);
        Content::Save(call.data, ContentKind::Item, sent.item->id, ToJson(*sent.item));
    }
    return sent.storeProduct;
}

// Deletes the rabbit or ring of a deleted product. If players own copies, keeps the item without a product, so that its
// name is still known.
void WithdrawItem(const Call& call, const std::string& productId) {
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::Item)) {
        auto item = FromStored<Item>(draft.json);
        if (item.storeProduct != productId)
            continue;
        // Without issued copies nobody needs the item's name, so the item can go completely.
        if (!call.data.Select("SELECT 1 FROM issuedItems WHERE item = ?", draft.id).Next()) {
            Content::Remove(call.data, ContentKind::Item, draft.id);
            continue;
        }
        // Without a product, PublishCatalog no longer finds this item. That is why it is published
        // right here.
        item.storeProduct.clear();
        item.pools.clear();
        Content::Save(call.data, ContentKind::Item, draft.id, ToJson(item));
        Content::Publish(call.data, ContentKind::Item, draft.id);
    }
}

// Refuses to delete a product that is needed for an unused gift code.
void CheckIsNoGift(const Call& call, const std::string& productId) {
    // Codes that a player has already used don't prevent the deletion.
    if (call.data.Select("SELECT 1 FROM giftCodes WHERE product = ? AND user IS NULL", productId).Next())
        throw Refusal{400, "Errors/STILL_NEEDED"};
}

bool DeleteProduct(Call& call) {
    // Must come before the first change, so that a refusal leaves the catalogues and the item as
    // they were.
    CheckIsNoGift(call, call.arguments[0]);
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::StoreCatalog))
        RemoveFrom(call, FromStored<StoreCatalogIndex>(draft.json), call.arguments[0]);
    WithdrawItem(call, call.arguments[0]);
    Content::Remove(call.data, ContentKind::StoreProduct, call.arguments[0]);
    return true;
}

} // namespace

void AddStoreCalls(Router& router) {
    router.Add("GET /store", Access::Player, GetStore);
    router.Add("GET /store/encounterRabbit", Access::Player, GetEncounterRabbit);
    router.Add("GET /storeCatalogs", Access::Admin, GetCatalogs);
    // Creating calls draw a new id on each run, so running one twice makes two records. AddProduct
    // and RemoveProduct, in contrast, end with the same list when repeated.
    router.Add("POST /storeCatalogs", Access::Admin, CreateCatalog, Keep::ForRetries);
    router.Add("GET /storeCatalogs/{catalog}", Access::Admin, GetCatalog);
    router.Add("PUT /storeCatalogs/{catalog}", Access::Admin, UpdateCatalog);
    router.Add("DELETE /storeCatalogs/{catalog}", Access::Admin, DeleteCatalog, Keep::ForRetries);
    router.Add("PUT /storeCatalogs/{catalog}/publish", Access::Admin, PublishCatalog);
    router.Add("POST /storeCatalogs/{catalog}/createStoreProduct", Access::Admin, CreateProduct, Keep::ForRetries);
    router.Add("PUT /storeCatalogs/{catalog}/addStoreProduct/{product}", Access::Admin, AddProduct);
    router.Add("PUT /storeCatalogs/{catalog}/removeStoreProduct/{product}", Access::Admin, RemoveProduct);
    router.Add("GET /storeProducts", Access::Admin, GetProducts);
    router.Add("PUT /storeProducts", Access::Admin, UpdateProduct);
    router.Add("GET /storeProducts/{product}", Access::Admin, GetProduct);
    router.Add("DELETE /storeProducts/{product}", Access::Admin, DeleteProduct, Keep::ForRetries);
}

} // namespace warren
