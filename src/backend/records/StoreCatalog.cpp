#include "backend/records/StoreCatalog.h"

#include "backend/ContentHash.h"
#include "engine/Record.h"

namespace warren {

int32_t ContentHash(const UpdateStoreProductRequest& sold) {
    return StringHash(ToUpdateJson(sold.storeProduct) + (sold.item ? ToUpdateJson(*sold.item) : ""));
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
