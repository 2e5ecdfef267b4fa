#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// A catalogue of the store, as the database stores it: with the ids of its products instead of the products.
struct StoreCatalogIndex {
    std::string id;
    std::vector<std::string> storeProducts;
    int32_t version = 0;
    OrderedMap<std::string> minAppVersionByAppId;
};

template<> Record<StoreCatalogIndex> Describe();

} // namespace warren
