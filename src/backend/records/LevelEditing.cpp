/*
 * Maps the messages for editing levels and for the workshop page to records, including the error
 * info that offers a product when level slots run out.
 */
#include "backend/records/LevelEditing.h"

#include "engine/Record.h"

namespace warren {

// The level is required and has an upper limit of 4 * 1024 = 4096, as it is raw JSON text from the
// request.
template<> Record<ModifyLevelRequest> Describe() {
    return {{"level", &ModifyLevelRequest::level, Field::Required | Field::UpTo(4 * 1024)}};
}

template<> Record<UpdateLevelResponse> Describe() {
    return {
        {"level", &UpdateLevelResponse::level},
        {"publishedLevelsCount", &UpdateLevelResponse::publishedLevelsCount},
    };
}

template<> Record<GetWorkshopPageContentResponse> Describe() {
    return {
        {"draftLevels", &GetWorkshopPageContentResponse::draftLevels},
        {"publishedLevels", &GetWorkshopPageContentResponse::publishedLevels},
    };
}

template<> Record<OutOfLevelSlotsResponse> Describe() {
    return {{"storeProduct", &OutOfLevelSlotsResponse::storeProduct}};
}

} // namespace warren
