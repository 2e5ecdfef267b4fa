/*
 * Maps the request that changes a level and its response to records.
 */
#include "backend/records/ModifyLevel.h"

#include "engine/Record.h"

namespace warren {

// The level is required, but its text holds only the members that change.
template<> Record<ModifyLevelRequest> Describe() {
    return {{"level", &ModifyLevelRequest::level, Field::Required}};
}

template<> Record<UpdateLevelResponse> Describe() {
    return {
        {"level", &UpdateLevelResponse::level},
        {"publishedLevelsCount", &UpdateLevelResponse::publishedLevelsCount},
    };
}

} // namespace warren
