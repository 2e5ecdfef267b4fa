#pragma once

#include "backend/RemotePublishableContainerManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/Progress.h"

namespace warren {

class RemoteLevelPackManager final : public RemotePublishableContainerManager<LevelPack, Level> {
public:
    // The progress is stored in KingdomContext before the completion runs.
    Task<RequestResult<GetKingdomLevelPackProgressResponse>>
    GetKingdomLevelPackProgress(std::string_view packId, Component* requester,
                                GenericCompletion<GetKingdomLevelPackProgressResponse> completion = {});

    // The gold that the player has found in the levels of this builder.
    Task<RequestResult<GetBuilderLevelPackProgressResponse>>
    GetBuilderLevelPackProgress(std::string_view ownerId, Component* requester,
                                GenericCompletion<GetBuilderLevelPackProgressResponse> completion = {});

    // Replaces the level by a copy of a popular level of other players.
    Task<RequestResult<Level>> ReplaceLevel(const LevelPack& pack, const Level& level);

protected:
    std::string BasePath() const override { return "/levelPacks"; }
    std::string ContainedItemsPath() const override { return "/levels"; }
};

} // namespace warren
