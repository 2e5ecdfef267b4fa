#pragma once

#include "backend/RemoteLevelManager.h"
#include "backend/records/PlayLevel.h"

namespace warren {

// Levels as they are played. The object that holds this client also holds that of the level packs.
class ZBPRemoteLevelManager final : public RemoteLevelManager {
public:
    // Brings KingdomContext to the level's realm and pack first.
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId, Component* requester,
                                                            GenericCompletion<PlayLevelResponse> completion = {});
    // The level where the player was last, otherwise the first.
    Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay(Component* requester,
                                                             GenericCompletion<PlayLevelResponse> completion = {});
};

} // namespace warren
