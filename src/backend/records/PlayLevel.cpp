/*
 * Maps the four members of PlayLevelResponse to their field names, so that a level arrives
 * together with what accompanies it.
 */
#include "backend/records/PlayLevel.h"

#include "engine/Record.h"

namespace warren {

template<> Record<PlayLevelResponse> Describe() {
    return {
        {"level", &PlayLevelResponse::level},
        {"userLevelData", &PlayLevelResponse::userLevelData},
        {"userLevelReplay", &PlayLevelResponse::userLevelReplay},
        {"encounter", &PlayLevelResponse::encounter},
    };
}

} // namespace warren
