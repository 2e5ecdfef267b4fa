#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Item.h"
#include "backend/records/Market.h"
#include "engine/OrderedMap.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The catalogue of all items, and the products that sell them.
class RemoteItemManager final : public RemoteObjectManagerAsync {
public:
    static constexpr auto BasePath = "/items";
    static std::string UserMarketProductsPath(CurrencyType currency, std::string_view itemClass);
    static std::string NFTsPath(std::string_view itemClass);
    static std::string UserItemsPath(std::string_view userId, std::string_view itemClass);

    // Only for administrators. The returned items are also cached.
    Task<RequestResult<std::vector<Item>>> GetItems(Component* requester,
                                                    GenericCompletion<std::vector<Item>> completion = {});
    Task<RequestResult<Item>> GetItem(std::string_view storeProduct, Component* requester,
                                      GenericCompletion<Item> completion = {});
    Task<RequestResult<Item>> UpdateItem(const Item& item, Component* requester,
                                         GenericCompletion<Item> completion = {});
    // Notifies all players of new items.
    Task<RequestResult<bool>> NotifyNewItems();

    Task<RequestResult<GetStoreProductsResponse>>
    GetStoreProducts(std::string_view itemClass, const std::vector<CurrencyType>& currencies, Component* requester,
                     GenericCompletion<GetStoreProductsResponse> completion = {});
    Task<RequestResult<UserMarketProduct>> GetUserMarketProduct(std::string_view inventoryItemId, Component* requester,
                                                                GenericCompletion<UserMarketProduct> completion = {});
    Task<RequestResult<GetMarketInfoResponse>> GetMarketInfo(Component* requester,
                                                             GenericCompletion<GetMarketInfoResponse> completion = {});

    // The cached catalogue. Only for the main thread. Returns null or empty values for unknown items.
    static void CacheItemById(const OrderedMap<Item>& itemById); // replaces the whole catalogue
    static void CacheItem(const Item& item);
    static const Item* GetCachedItem(std::string_view itemClass, std::string_view skinName);
    static const Item* GetCachedItem(std::string_view storeProduct);
    static std::vector<std::string> GetCachedSkinNames(std::string_view itemClass);
    static std::string GetCachedItemName(std::string_view skinName);
    static std::optional<Rarity> GetCachedItemRarity(std::string_view itemClass, std::string_view skinName);

    // Each of these functions looks up an item in the cached catalogue. If the item is unknown, downloads the catalogue
    // again. If it still isn't found, returns the default item of the class, an empty name, or the rarity Common. The
    // completion isn't called if the caller is gone.
    static void GetItem(const std::string& itemClass, const std::string& skinName, Component* caller,
                        const std::function<void(const Item& item)>& completion);
    static void GetItem(const StoreProduct& storeProduct, Component* caller,
                        const std::function<void(const Item& item)>& completion);
    static void GetItemName(const std::string& skinName, Component* caller,
                            const std::function<void(const std::string& name)>& completion);
    static void GetItemRarity(const std::string& itemClass, const std::string& skinName, Component* caller,
                              const std::function<void(Rarity rarity)>& completion);

    void OnCreate() override;

private:
    Task<RequestResult<Item>> SendAndCache(WebRequest request, std::string body, Component* requester,
                                           GenericCompletion<Item> completion);
};

} // namespace warren
