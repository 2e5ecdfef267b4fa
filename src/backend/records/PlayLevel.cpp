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

template<> Record<CommunityPlayLevelResponse> Describe() {
    return {
        RecordOf<PlayLevelResponse>(),
        {"filterUsed", &CommunityPlayLevelResponse::filterUsed},
    };
}

template<> Record<GetRecentlyPlayedResponse> Describe() {
    return {
        {"levels", &GetRecentlyPlayedResponse::levels},
        {"userById", &GetRecentlyPlayedResponse::userById},
        {"goldFoundCountByLevelId", &GetRecentlyPlayedResponse::goldFoundCountByLevelId},
    };
}

} // namespace warren
