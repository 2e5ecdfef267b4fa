#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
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
    std::vector<std::string> unpublished;         // its own id and those of its products, as far as changes wait there

    bool IsPublished() const { return !publishedAt.empty(); }
    bool HasUnpublished(std::string_view contentId) const {
        return std::ranges::find(unpublished, contentId) != unpublished.end();
    }

    // Whether it is the same edition with the same offers.
    friend bool operator==(const StoreCatalog& a, const StoreCatalog& b);
    int32_t GetHashCode() const;
};

struct GetStoreResponse {
    OrderedMap<std::vector<StoreProduct>> storeProductsByItemClass;
    std::optional<StoreProduct> specialOffer;
};

struct UpdateStoreProductRequest {
    StoreProduct storeProduct;
    std::optional<Item> item; // that the product sells
};

// Of both (see ContentHash.h): how many are left doesn't count.
int32_t ContentHash(const UpdateStoreProductRequest& sold);

template<> Record<StoreCatalog> Describe();
template<> Record<GetStoreResponse> Describe();
template<> Record<UpdateStoreProductRequest> Describe();

} // namespace warren
