/*
 * Builds the requests that read and edit the store's catalogs and products on the backend. Each
 * method chooses a verb and a path, adds a body or a longer timeout where needed, and names the
 * type that the response is converted to. SendRequestAsync does the rest: it receives the
 * requester and the completion unchanged, and its task is returned directly. The methods don't
 * check their arguments, and they don't update the catalogs or products passed to them, so callers
 * have to take the new state from the response.
 */
#include "backend/StoreManagers.h"

namespace warren {

namespace {

// For requests that replace the default timeout: publishing a catalog and updating a product.
constexpr int LongTimeout = 30;

// Escapes the id but not the action, which brings its own slashes. The id "spring" with the action
// "/publish" gives "/storeCatalogs/spring/publish", and without an action the path names the
// catalog itself.
std::string StoreCatalogPath(const StoreCatalog& catalog, std::string_view action = {}) {
    return "/storeCatalogs/" + Url::Escape(catalog.id) + std::string(action);
}

// Addresses a product independently of any catalog. Operations on a product within a catalog start
// from StoreCatalogPath instead.
std::string ProductPath(const StoreProduct& product) {
    return "/storeProducts/" + Url::Escape(product.id);
}

} // namespace

Task<RequestResult<GetStoreResponse>>
RemoteStoreCatalogManager::GetStore(const std::vector<std::string>& itemClasses, Component* requester,
                                    GenericCompletion<GetStoreResponse> completion) {
    std::string classes;
    // Escapes each class separately and adds the commas afterwards, so that they remain plain
    // separators: "hats" and "boots" become "hats,boots". An empty list still sends the parameter,
    // with an empty value.
    for (const std::string& itemClass : itemClasses)
        classes += (classes.empty() ? "" : ",") + Url::Escape(itemClass);
    return SendRequestAsync<GetStoreResponse>(GETRequest("/store?itemClasses=" + classes), requester,
                                              std::move(completion));
}

Task<RequestResult<StoreProduct>>
RemoteStoreCatalogManager::GetEncounterRabbitStoreProduct(Component* requester,
                                                          GenericCompletion<StoreProduct> completion) {
    // The response is a single product rather than a list, and the path has no parameters.
    return SendRequestAsync<StoreProduct>(GETRequest("/store/encounterRabbit"), requester, std::move(completion));
}

Task<RequestResult<std::vector<StoreCatalog>>>
RemoteStoreCatalogManager::GetStoreCatalogs(Component* requester,
                                            GenericCompletion<std::vector<StoreCatalog>> completion) {
    return SendRequestAsync<std::vector<StoreCatalog>>(GETRequest("/storeCatalogs"), requester, std::move(completion));
}

Task<RequestResult<StoreCatalog>> RemoteStoreCatalogManager::GetCatalog(const StoreCatalog& catalog,
                                                                        Component* requester,
                                                                        GenericCompletion<StoreCatalog> completion) {
    // Only the id of the given catalog is used. The current content arrives as a new object in the
    // result.
    return SendRequestAsync<StoreCatalog>(GETRequest(StoreCatalogPath(catalog)), requester, std::move(completion));
}

Task<RequestResult<StoreCatalog>>
RemoteStoreCatalogManager::CreateStoreCatalog(Component* requester, GenericCompletion<StoreCatalog> completion) {
    // Sends no content for the new catalog. The caller learns its id from the response, and needs
    // that for all other catalog requests.
    return SendRequestAsync<StoreCatalog>(POSTRequest("/storeCatalogs"), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteStoreCatalogManager::UpdateStoreCatalog(const StoreCatalog& catalog,
                                                                        Component* requester,
                                                                        GenericCompletion<bool> completion,
                                                                        const ContentHashes& replaced) {
    // The path comes from the catalog's id, and the body from ToUpdateJson, not from the complete
    // record. `replaced` goes into the request through InPlaceOf, so it must describe the content
    // that this update is meant to replace.
    return SendRequestAsync<bool>(InPlaceOf(replaced, PUTRequest(StoreCatalogPath(catalog))), ToUpdateJson(catalog),
                                  requester, std::move(completion));
}

Task<RequestResult<StoreCatalog>>
RemoteStoreCatalogManager::PublishCatalog(const StoreCatalog& catalog, Component* requester,
                                          GenericCompletion<StoreCatalog> completion) {
    // Sends only the id, so changes made locally have to be sent with UpdateStoreCatalog first.
    // The published catalog comes back in the response.
    return SendRequestAsync<StoreCatalog>(PUTRequest(StoreCatalogPath(catalog, "/publish"), LongTimeout), requester,
                                          std::move(completion));
}

Task<RequestResult<bool>> RemoteStoreCatalogManager::DeleteStoreCatalog(const StoreCatalog& catalog,
                                                                        Component* requester,
                                                                        GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(DELETERequest(StoreCatalogPath(catalog)), requester, std::move(completion));
}

Task<RequestResult<StoreProduct>>
RemoteStoreCatalogManager::CreateStoreProduct(const StoreCatalog& catalog, const StoreProduct& product,
                                              Component* requester, GenericCompletion<StoreProduct> completion) {
    // The new product is created through the catalog's path, so the request names both. The result
    // is the product as the backend returns it, which callers should use from then on.
    return SendRequestAsync<StoreProduct>(POSTRequest(StoreCatalogPath(catalog, "/createStoreProduct")),
                                          ToUpdateJson(product), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteStoreCatalogManager::AddStoreProduct(const StoreCatalog& catalog,
                                                                     const StoreProduct& product, Component* requester,
                                                                     GenericCompletion<bool> completion) {
    // Both ids are in the path and there is no body, so the product must already exist on the
    // backend under this id. The product's id is escaped separately, because StoreCatalogPath
    // leaves the action as it is.
    return SendRequestAsync<bool>(PUTRequest(StoreCatalogPath(catalog, "/addStoreProduct/") + Url::Escape(product.id)),
                                  requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteStoreCatalogManager::RemoveStoreProduct(const StoreCatalog& catalog,
                                                                        const StoreProduct& product,
                                                                        Component* requester,
                                                                        GenericCompletion<bool> completion) {
    // Uses PUT on the catalog rather than DELETE on the product, since this changes the catalog's
    // list. DeleteStoreProduct is the request for the product itself.
    return SendRequestAsync<bool>(
        PUTRequest(StoreCatalogPath(catalog, "/removeStoreProduct/") + Url::Escape(product.id)), requester,
        std::move(completion));
}

Task<RequestResult<std::vector<StoreProduct>>>
RemoteStoreProductManager::GetStoreProducts(std::string_view itemClass, std::string_view filterOutCatalogId,
                                            Component* requester,
                                            GenericCompletion<std::vector<StoreProduct>> completion) {
    // Both parameters are always sent, even if they are empty. Each value is escaped by itself, so
    // a "&" in an id can't begin another parameter.
    return SendRequestAsync<std::vector<StoreProduct>>(
        GETRequest("/storeProducts?itemClass=" + Url::Escape(itemClass) +
                   "&filterOutCatalogId=" + Url::Escape(filterOutCatalogId)),
        requester, std::move(completion));
}

Task<RequestResult<StoreProduct>>
RemoteStoreProductManager::GetStoreProduct(const StoreProduct& product, Component* requester,
                                           GenericCompletion<StoreProduct> completion) {
    return SendRequestAsync<StoreProduct>(GETRequest(ProductPath(product)), requester, std::move(completion));
}

Task<RequestResult<StoreProduct>>
RemoteStoreProductManager::UpdateStoreProduct(const StoreProduct& product, const std::optional<Item>& item,
                                              Component* requester, GenericCompletion<StoreProduct> completion,
                                              const ContentHashes& replaced) {
    // Unlike the other requests for one product, the path has no id: the backend has to take it
    // from the product in the body. The optional item travels in the same body, so product and
    // item arrive in one request.
    return SendRequestAsync<StoreProduct>(InPlaceOf(replaced, PUTRequest("/storeProducts", LongTimeout)),
                                          ToJson(UpdateStoreProductRequest{product, item}), requester,
                                          std::move(completion));
}

Task<RequestResult<bool>> RemoteStoreProductManager::DeleteStoreProduct(const StoreProduct& product,
                                                                        Component* requester,
                                                                        GenericCompletion<bool> completion) {
    // Names the product without a catalog, so it applies to the product as a whole and not to its
    // place in one catalog.
    return SendRequestAsync<bool>(DELETERequest(ProductPath(product)), requester, std::move(completion));
}

} // namespace warren
