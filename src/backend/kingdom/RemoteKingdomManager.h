#pragma once

#include "backend/RemotePublishableContainerManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"

namespace warren {

class RemoteKingdomManager final : public RemotePublishableContainerManager<Kingdom, Realm> {
public:
    // The progress is stored in KingdomContext before the completion runs.
    Task<RequestResult<GetKingdomProgressResponse>>
    GetKingdomProgress(Component* requester, GenericCompletion<GetKingdomProgressResponse> completion = {});

    // Falls back to the lobby that ships with the program if the backend can't be reached.
    Task<RequestResult<PlayLevelResponse>> PlayLobby(std::string_view kingdomId, Component* requester,
                                                     GenericCompletion<PlayLevelResponse> completion = {});
    static std::optional<PlayLevelResponse> ShippedLobby();

protected:
    std::string BasePath() const override { return "/kingdoms"; }
    std::string ContainedItemsPath() const override { return "/realms"; }
};

} // namespace warren
