#pragma once

#include "backend/records/StoreProduct.h"
#include "engine/Json.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"

#include <cstdint>
#include <vector>

namespace warren {

struct ModifyLevelRequest {
    JsonText level; // only the members to change
};

struct UpdateLevelResponse {
    Level level; // the updated level
    int32_t publishedLevelsCount = 0;
};

struct GetWorkshopPageContentResponse {
    std::vector<Level> draftLevels;
    std::vector<Level> publishedLevels;
};

// The `info` of the error when a player has too many levels.
struct OutOfLevelSlotsResponse {
    StoreProduct storeProduct; // the product that adds a level slot
};

template<> Record<ModifyLevelRequest> Describe();
template<> Record<UpdateLevelResponse> Describe();
template<> Record<GetWorkshopPageContentResponse> Describe();
template<> Record<OutOfLevelSlotsResponse> Describe();

} // namespace warren
