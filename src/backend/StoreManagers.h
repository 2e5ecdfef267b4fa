/*
 * Declares the asynchronous requests that read the store and let administrators edit it. Every
 * call takes the component that asks and an optional completion, and returns a task whose
 * RequestResult wraps the answer. The first manager deals with catalogues and the products listed
 * in them, the second with the products themselves. A new product reaches a catalogue in two
 * calls: CreateStoreProduct(), then AddStoreProduct().
 */
#pragma once

#include "backend/ContentHash.h"
#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/StoreCatalog.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Returns what the store sells. All calls except the first two are for administrators, who edit the store's catalogues.
class RemoteStoreCatalogManager final : public RemoteObjectManagerAsync {
public:
    // One request can name several item classes, and a single GetStoreResponse answers for all of
    // them.
    Task<RequestResult<GetStoreResponse>> GetStore(const std::vector<std::string>& itemClasses, Component* requester,
                                                   GenericCompletion<GetStoreResponse> completion = {});
    Task<RequestResult<StoreProduct>> GetEncounterRabbitStoreProduct(Component* requester,
                                                                     GenericCompletion<StoreProduct> completion = {});

    Task<RequestResult<std::vector<StoreCatalog>>>
    GetStoreCatalogs(Component* requester, GenericCompletion<std::vector<StoreCatalog>> completion = {});
    // Takes a whole catalogue instead of an id, so the caller needs a StoreCatalog first, for
    // example one from GetStoreCatalogs().
    Task<RequestResult<StoreCatalog>> GetCatalog(const StoreCatalog& catalog, Component* requester,
                                                 GenericCompletion<StoreCatalog> completion = {});
    // Creates an empty catalogue.
    Task<RequestResult<StoreCatalog>> CreateStoreCatalog(Component* requester,
                                                         GenericCompletion<StoreCatalog> completion = {});
    // `replaced` comes after `completion`, so a caller that passes hashes must also pass a
    // completion, for which {} is enough. The answer is only a bool and brings no catalogue back,
    // unlike that of PublishCatalog().
    Task<RequestResult<bool>> UpdateStoreCatalog(const StoreCatalog& catalog, Component* requester,
                                                 GenericCompletion<bool> completion = {},
                                                 const ContentHashes& replaced = {});
    // The outcome is in the returned catalogue; the argument is const and keeps its old content.
    Task<RequestResult<StoreCatalog>> PublishCatalog(const StoreCatalog& catalog, Component* requester,
                                                     GenericCompletion<StoreCatalog> completion = {});
    Task<RequestResult<bool>> DeleteStoreCatalog(const StoreCatalog& catalog, Component* requester,
                                                 GenericCompletion<bool> completion = {});

    // Creates a product, but doesn't add it to the catalogue yet.
    Task<RequestResult<StoreProduct>> CreateStoreProduct(const StoreCatalog& catalog, const StoreProduct& product,
                                                         Component* requester,
                                                         GenericCompletion<StoreProduct> completion = {});
    // The second step after CreateStoreProduct(), which leaves the new product outside the
    // catalogue. Pass the product from that call's result, because the one given to it is const
    // and receives nothing from the answer.
    Task<RequestResult<bool>> AddStoreProduct(const StoreCatalog& catalog, const StoreProduct& product,
                                              Component* requester, GenericCompletion<bool> completion = {});
    // Needs the catalogue as well as the product, because it concerns the product's place in this
    // one catalogue.
    Task<RequestResult<bool>> RemoveStoreProduct(const StoreCatalog& catalog, const StoreProduct& product,
                                                 Component* requester, GenericCompletion<bool> completion = {});
};

// Edits single products. Only for administrators.
class RemoteStoreProductManager final : public RemoteObjectManagerAsync {
public:
    // Returns the products of one item class that aren't in the catalogue with the id `filterOutCatalogId`.
    Task<RequestResult<std::vector<StoreProduct>>>
    GetStoreProducts(std::string_view itemClass, std::string_view filterOutCatalogId, Component* requester,
                     GenericCompletion<std::vector<StoreProduct>> completion = {});
    Task<RequestResult<StoreProduct>> GetStoreProduct(const StoreProduct& product, Component* requester,
                                                      GenericCompletion<StoreProduct> completion = {});
    // Updates the product, and the item that it sells if one is given.
    Task<RequestResult<StoreProduct>> UpdateStoreProduct(const StoreProduct& product, const std::optional<Item>& item,
                                                         Component* requester,
                                                         GenericCompletion<StoreProduct> completion = {},
                                                         const ContentHashes& replaced = {});
    // Takes no catalogue, unlike RemoveStoreProduct(), so it is aimed at the product itself and
    // not at its place in one catalogue.
    Task<RequestResult<bool>> DeleteStoreProduct(const StoreProduct& product, Component* requester,
                                                 GenericCompletion<bool> completion = {});
};

} // namespace warren
