#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// A catalogue of the store as it is stored: its products are records of their own.
struct StoreCatalogIndex {
    std::string id;
    std::vector<std::string> storeProducts;
    int32_t version = 0;
    OrderedMap<std::string> minAppVersionByAppId;
};

template<> Record<StoreCatalogIndex> Describe();

} // namespace warren
