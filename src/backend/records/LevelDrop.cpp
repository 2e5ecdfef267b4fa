/*
 * Maps the request and the response for gems in other players' levels to records; the id in the
 * request is flagged as required.
 */
#include "backend/records/LevelDrop.h"

#include "engine/Record.h"

namespace warren {

template<> Record<LevelDropRequest> Describe() {
    return {{"userLevelDataId", &LevelDropRequest::userLevelDataId, Field::Required}};
}

template<> Record<ClaimLevelDropGemResponse> Describe() {
    return {{"gemsRemaining", &ClaimLevelDropGemResponse::gemsRemaining}};
}

} // namespace warren
