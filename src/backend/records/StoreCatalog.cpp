/*
 * Describes the store's catalogue and requests, and compares and hashes them. The catalogue's
 * equality and GetHashCode read its members directly, while ContentHash works on the text that
 * ToUpdateJson makes.
 */
#include "backend/records/StoreCatalog.h"

#include "backend/ContentHash.h"
#include "backend/records/MemberHash.h"
#include "core/ListExtensions.h"
#include "engine/Record.h"

namespace warren {

// Joins the JSON of the product and the item and hashes it as one text, so a change to either one
// changes the input. Without an item, the product alone counts.
int32_t ContentHash(const UpdateStoreProductRequest& sold) {
    return StringHash(ToUpdateJson(sold.storeProduct) + (sold.item ? ToUpdateJson(*sold.item) : ""));
}

// `unpublished` isn't compared, so catalogues that differ only there are equal.
bool operator==(const StoreCatalog& a, const StoreCatalog& b) {
    return a.id == b.id && a.publishedAt == b.publishedAt && a.version == b.version &&
           a.storeProducts == b.storeProducts && std::ranges::equal(a.minAppVersionByAppId, b.minAppVersionByAppId);
}

// Leaves out `minAppVersionByAppId`, which operator== does compare. Equal catalogues still get
// equal hashes, but two that differ only in those versions share one.
int32_t StoreCatalog::GetHashCode() const {
    return MemberHash()
        .Add(id)
        .Add(publishedAt)
        .Add(version)
        .Add(ListExtensions::GetSequenceHashCode(storeProducts, &StoreProduct::GetHashCode))
        .Value();
}

template<> Record<StoreCatalog> Describe() {
    return {
        {"id", &StoreCatalog::id},
        {"storeProducts", &StoreCatalog::storeProducts},
        {"publishedAt", &StoreCatalog::publishedAt},
        {"version", &StoreCatalog::version, Field::Updatable},
        {"minAppVersionByAppId", &StoreCatalog::minAppVersionByAppId, Field::Updatable},
        {"unpublished", &StoreCatalog::unpublished, Field::OmitEmpty},
    };
}

template<> Record<GetStoreResponse> Describe() {
    return {
        {"storeProductsByItemClass", &GetStoreResponse::storeProductsByItemClass},
        {"specialOffer", &GetStoreResponse::specialOffer},
    };
}

template<> Record<UpdateStoreProductRequest> Describe() {
    return {
        {"storeProduct", &UpdateStoreProductRequest::storeProduct, Field::Required | Field::Updatable},
        {"item", &UpdateStoreProductRequest::item, Field::Updatable},
    };
}

} // namespace warren
