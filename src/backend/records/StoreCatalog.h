#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// What the store offers once administrators have published it.
struct StoreCatalog {
    static constexpr auto PuzzleAppId = "zb-puzzle"; // this game among those that share the store

    std::string id;
    std::vector<StoreProduct> storeProducts;
    std::string publishedAt; // ISO 8601; empty until it is published
    int32_t version = 0;
    OrderedMap<std::string> minAppVersionByAppId; // older games don't get it

    bool IsPublished() const { return !publishedAt.empty(); }
};

struct GetStoreResponse {
    OrderedMap<std::vector<StoreProduct>> storeProductsByItemClass;
    std::optional<StoreProduct> specialOffer;
};

struct UpdateStoreProductRequest {
    StoreProduct storeProduct;
    std::optional<Item> item; // that the product sells
};

template<> Record<StoreCatalog> Describe();
template<> Record<GetStoreResponse> Describe();
template<> Record<UpdateStoreProductRequest> Describe();

} // namespace warren
