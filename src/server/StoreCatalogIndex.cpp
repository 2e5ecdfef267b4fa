#include "server/StoreCatalogIndex.h"

#include "engine/Record.h"

namespace warren {

template<> Record<StoreCatalogIndex> Describe() {
    return {
        {"id", &StoreCatalogIndex::id},
        {"storeProducts", &StoreCatalogIndex::storeProducts},
        {"version", &StoreCatalogIndex::version},
        {"minAppVersionByAppId", &StoreCatalogIndex::minAppVersionByAppId},
    };
}

} // namespace warren
