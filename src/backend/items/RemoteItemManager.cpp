/*
 * Talks to the `/items` endpoints and keeps a catalogue of items in memory for the running game.
 * The member requests send a call, and those that return items also put them in the catalogue
 * before the completion runs. The static functions named `GetCached...` only read the catalogue.
 * The static lookups with a completion go through `LookUp`, which reads the catalogue, downloads
 * it if the item is missing, and then reads again. That download needs a created manager, because
 * `OnCreate` registers the one that `LookUp` uses.
 */
#include "backend/items/RemoteItemManager.h"

#include "backend/JsonMerge.h"
#include "backend/PlayersLanguage.h"
#include "backend/RemoteReferenceDataManager.h"
#include "engine/PerGame.h"
#include "engine/SceneObject.h"
#include "engine/TextMap.h"

#include <utility>

namespace warren {

namespace {

// Three indexes over the same items, filled by `CacheItem`. Each holds its own copies.
// `nameBySkinName` has no class in its key, so if two classes share a skin name, the item cached
// last gives the name.
struct Catalogue {
    TextMap<Item> itemByStoreProduct;
    TextMap<TextMap<Item>> itemBySkinNameByClass;
    TextMap<std::string> nameBySkinName;
};

Catalogue& Known() {
    static PerGame<Catalogue> known;
    return *known;
}

// The component that can download the catalogue.
Ref<RemoteItemManager>& Client() {
    // Unset until `OnCreate` has run. `LookUp` then skips the download and answers from what is
    // cached.
    static PerGame<Ref<RemoteItemManager>> client;
    return *client;
}

// Returns a pointer into the map instead of a copy. It must not be used after the map is cleared
// or replaced.
template<class Value> const Value* Find(const TextMap<Value>& map, std::string_view key) {
    const auto entry = map.find(key);
    return entry == map.end() ? nullptr : &entry->second;
}

// Downloads the catalogue again if the item is unknown, then calls `tell` if the caller still exists.
Task<bool> LookUp(std::function<bool()> isKnown, Component* caller, std::function<void()> tell) {
    // The caller may be destroyed during the download. The raw pointer wouldn't show that, so a
    // `Ref` is taken before the wait and tested after it.
    const Ref<Component> asking = caller;
    if (!isKnown()) {
        auto* referenceData = Client() ? Client()->GetComponent<RemoteReferenceDataManager>() : nullptr;
        // The result of the download is ignored. `tell` reads the catalogue again and falls back
        // to a default, so a failed download still leads to an answer.
        if (referenceData)
            co_await referenceData->GetReferenceData(nullptr);
    }
    // A null caller counts as gone too, so `tell` isn't called for it.
    if (asking)
        tell();
    co_return true;
}

} // namespace

// The currency goes into the query as its number. For a currency with the value 2 and the class
// `hat`, the path is `/items/userMarketProducts?currencyType=2&itemClass=hat`.
std::string RemoteItemManager::UserMarketProductsPath(CurrencyType currency, std::string_view itemClass) {
    return std::string(BasePath) +
           "/userMarketProducts?currencyType=" + std::to_string(static_cast<int32_t>(currency)) +
           "&itemClass=" + Url::Escape(itemClass);
}

std::string RemoteItemManager::NFTsPath(std::string_view itemClass) {
    return std::string(BasePath) + "/nfts?itemClass=" + Url::Escape(itemClass);
}

// Both values are escaped, so that a slash or an ampersand in them can't change the structure of
// the path.
std::string RemoteItemManager::UserItemsPath(std::string_view userId, std::string_view itemClass) {
    return std::string(BasePath) + "/user/" + Url::Escape(userId) + "?itemClass=" + Url::Escape(itemClass);
}

void RemoteItemManager::OnCreate() {
    RemoteObjectManagerAsync::OnCreate();
    Client() = this;
}

Task<RequestResult<std::vector<Item>>> RemoteItemManager::GetItems(Component* requester,
                                                                   GenericCompletion<std::vector<Item>> completion) {
    auto result = co_await SendRequestAsync<std::vector<Item>>(GETRequest(BasePath), requester);
    if (result.success) {
        // Adds to the catalogue or overwrites entries, but removes none. It happens before `Tell`,
        // so the completion can already use the cached lookups.
        for (const Item& item : result.success->responseObject)
            CacheItem(item);
    }
    Tell(completion, result);
    co_return result;
}

// Not a coroutine itself. The path is built before the function returns, so `storeProduct` needn't
// outlive the call.
Task<RequestResult<Item>> RemoteItemManager::GetItem(std::string_view storeProduct, Component* requester,
                                                     GenericCompletion<Item> completion) {
    return SendAndCache(GETRequest("/items?storeProduct=" + Url::Escape(storeProduct)), {}, requester,
                        std::move(completion));
}

// Caches the item that the backend returns, not the one passed in. The catalogue therefore stays
// as it was if the update fails.
Task<RequestResult<Item>> RemoteItemManager::UpdateItem(const Item& item, Component* requester,
                                                        GenericCompletion<Item> completion) {
    constexpr int Timeout = 30;
    return SendAndCache(PUTRequest("/items/" + Url::Escape(item.id), Timeout), ToUpdateJson(item), requester,
                        std::move(completion));
}

// Takes the request and the body by value, because the coroutine can still be running when the
// caller's variables are gone.
Task<RequestResult<Item>> RemoteItemManager::SendAndCache(WebRequest request, std::string body, Component* requester,
                                                          GenericCompletion<Item> completion) {
    auto result = co_await SendRequestAsync<Item>(std::move(request), std::move(body), requester);
    if (result.success)
        CacheItem(result.success->responseObject);
    // Runs after failures as well, so the completion has to check the result.
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<bool>> RemoteItemManager::NotifyNewItems() {
    constexpr int Timeout = 30;
    return SendRequestAsync<bool>(PUTRequest("/items/notifyNewItems", Timeout), nullptr);
}

Task<RequestResult<GetStoreProductsResponse>>
RemoteItemManager::GetStoreProducts(std::string_view itemClass, const std::vector<CurrencyType>& currencies,
                                    Component* requester, GenericCompletion<GetStoreProductsResponse> completion) {
    // Joins the currency numbers with commas. The values 1 and 3 give `1,3`, and an empty list
    // leaves the parameter empty.
    std::string numbers;
    for (const CurrencyType currency : currencies)
        numbers += (numbers.empty() ? "" : ",") + std::to_string(static_cast<int32_t>(currency));
    const std::string path = "/items/storeProducts?currencyTypes=" + numbers + "&itemClass=" + Url::Escape(itemClass);
    return SendRequestAsync<GetStoreProductsResponse>(GETRequest(path), requester, std::move(completion));
}

Task<RequestResult<UserMarketProduct>>
RemoteItemManager::GetUserMarketProduct(std::string_view inventoryItemId, Component* requester,
                                        GenericCompletion<UserMarketProduct> completion) {
    return SendRequestAsync<UserMarketProduct>(
        GETRequest("/items/userMarketProduct?inventoryItem=" + Url::Escape(inventoryItemId)), requester,
        std::move(completion));
}

Task<RequestResult<GetMarketInfoResponse>>
RemoteItemManager::GetMarketInfo(Component* requester, GenericCompletion<GetMarketInfoResponse> completion) {
    return SendRequestAsync<GetMarketInfoResponse>(GETRequest("/items/marketInfo"), requester, std::move(completion));
}

// Clears the catalogue first, so items that are no longer in the new one disappear. Pointers from
// `GetCachedItem` are invalid afterwards.
void RemoteItemManager::CacheItemById(const OrderedMap<Item>& itemById) {
    Known() = {};
    for (const auto& [id, item] : itemById)
        CacheItem(item);
}

// An item can be in the store product index, in the skin indexes, in both or in neither, depending
// on which of its fields are filled.
void RemoteItemManager::CacheItem(const Item& item) {
    Catalogue& known = Known();
    if (!item.storeProduct.empty())
        known.itemByStoreProduct[item.storeProduct] = item;
    // Both fields are needed as keys. Without this check, incomplete items would share an entry
    // under an empty key.
    if (item.itemClass.empty() || item.skinName.empty())
        return;
    known.itemBySkinNameByClass[item.itemClass][item.skinName] = item;
    known.nameBySkinName[item.skinName] = item.displayName;
}

// The pointer belongs to the catalogue. Copy the item if it is needed after a wait, since a
// download may replace the catalogue.
const Item* RemoteItemManager::GetCachedItem(std::string_view itemClass, std::string_view skinName) {
    const TextMap<Item>* items = Find(Known().itemBySkinNameByClass, itemClass);
    return items ? Find(*items, skinName) : nullptr;
}

const Item* RemoteItemManager::GetCachedItem(std::string_view storeProduct) {
    return Find(Known().itemByStoreProduct, storeProduct);
}

std::vector<std::string> RemoteItemManager::GetCachedSkinNames(std::string_view itemClass) {
    std::vector<std::string> names;
    if (const TextMap<Item>* items = Find(Known().itemBySkinNameByClass, itemClass)) {
        for (const auto& [name, item] : *items)
            names.push_back(name);
    }
    return names;
}

// Translates on every call instead of when the item is cached, so the stored name keeps all its
// languages.
std::string RemoteItemManager::GetCachedItemName(std::string_view skinName) {
    const std::string* name = Find(Known().nameBySkinName, skinName);
    return name ? InPlayersLanguage(*name) : "";
}

std::optional<Rarity> RemoteItemManager::GetCachedItemRarity(std::string_view itemClass, std::string_view skinName) {
    const Item* item = GetCachedItem(itemClass, skinName);
    return item ? std::optional(item->rarity) : std::nullopt;
}

// The lambdas capture by value, because the references may be gone when a download ends.
void RemoteItemManager::GetItem(const std::string& itemClass, const std::string& skinName, Component* caller,
                                const std::function<void(const Item& item)>& completion) {
    static_cast<void>(LookUp([=] { return GetCachedItem(itemClass, skinName) != nullptr; }, caller,
                             [=] {
                                 const Item* item = GetCachedItem(itemClass, skinName);
                                 // The completion should copy the item if it needs it later, as
                                 // the reference is only meant for the duration of the call.
                                 completion(item ? *item : DefaultItem(itemClass));
                             }));
}

void RemoteItemManager::GetItem(const StoreProduct& storeProduct, Component* caller,
                                const std::function<void(const Item& item)>& completion) {
    // Captures just the id and the class, not the whole product. The class is needed for the
    // default item.
    static_cast<void>(LookUp([id = storeProduct.id] { return GetCachedItem(id) != nullptr; }, caller,
                             [id = storeProduct.id, itemClass = storeProduct.itemClass, completion] {
                                 const Item* item = GetCachedItem(id);
                                 completion(item ? *item : DefaultItem(itemClass));
                             }));
}

void RemoteItemManager::GetItemName(const std::string& skinName, Component* caller,
                                    const std::function<void(const std::string& name)>& completion) {
    // A name that comes out empty counts as unknown, so looking it up starts a download each time.
    static_cast<void>(LookUp([=] { return !GetCachedItemName(skinName).empty(); }, caller,
                             [=] { completion(GetCachedItemName(skinName)); }));
}

void RemoteItemManager::GetItemRarity(const std::string& itemClass, const std::string& skinName, Component* caller,
                                      const std::function<void(Rarity rarity)>& completion) {
    static_cast<void>(LookUp([=] { return GetCachedItem(itemClass, skinName) != nullptr; }, caller,
                             [=] { completion(GetCachedItemRarity(itemClass, skinName).value_or(Rarity::Common)); }));
}

} // namespace warren
