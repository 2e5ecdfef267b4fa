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

// The list of products that the store sells once it is published.
struct StoreCatalog {
    static constexpr auto PuzzleAppId = "zb-puzzle"; // identifies this game, since several games share the store

    std::string id;
    std::vector<StoreProduct> storeProducts;
    std::string publishedAt; // ISO 8601; empty until it is published
    int32_t version = 0;
    OrderedMap<std::string> minAppVersionByAppId; // older versions of a game don't get the catalogue
    // Ids of the catalogue and its products that have unpublished changes.
    std::vector<std::string> unpublished;

    bool IsPublished() const { return !publishedAt.empty(); }
    bool HasUnpublished(std::string_view contentId) const {
        return std::ranges::find(unpublished, contentId) != unpublished.end();
    }

    // Compares the version and the products.
    friend bool operator==(const StoreCatalog& a, const StoreCatalog& b);
    int32_t GetHashCode() const;
};

struct GetStoreResponse {
    OrderedMap<std::vector<StoreProduct>> storeProductsByItemClass;
    std::optional<StoreProduct> specialOffer;
};

struct UpdateStoreProductRequest {
    StoreProduct storeProduct;
    std::optional<Item> item; // the item that the product sells
};

// Hashes both the product and the item (see ContentHash.h), but not their remaining supply.
int32_t ContentHash(const UpdateStoreProductRequest& sold);

template<> Record<StoreCatalog> Describe();
template<> Record<GetStoreResponse> Describe();
template<> Record<UpdateStoreProductRequest> Describe();

} // namespace warren
