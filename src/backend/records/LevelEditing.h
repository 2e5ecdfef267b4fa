#pragma once

#include "backend/records/StoreProduct.h"
#include "engine/Json.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"

#include <cstdint>
#include <vector>

namespace warren {

struct ModifyLevelRequest {
    JsonText level; // only what changes
};

struct UpdateLevelResponse {
    Level level; // as it is now
    int32_t publishedLevelsCount = 0;
};

struct GetWorkshopPageContentResponse {
    std::vector<Level> draftLevels;
    std::vector<Level> publishedLevels;
};

// Belongs to the refusal of one more level.
struct OutOfLevelSlotsResponse {
    StoreProduct storeProduct; // makes room for it
};

template<> Record<ModifyLevelRequest> Describe();
template<> Record<UpdateLevelResponse> Describe();
template<> Record<GetWorkshopPageContentResponse> Describe();
template<> Record<OutOfLevelSlotsResponse> Describe();

} // namespace warren
