#pragma once

#include "backend/RemotePublishableContainerManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"

namespace warren {

class RemoteKingdomManager final : public RemotePublishableContainerManager<Kingdom, Realm> {
public:
    // KingdomContext knows it too before the completion runs.
    Task<RequestResult<GetKingdomProgressResponse>>
    GetKingdomProgress(Component* requester, GenericCompletion<GetKingdomProgressResponse> completion = {});

    // Without the backend it is the lobby that ships with the program, and nothing else.
    Task<RequestResult<PlayLevelResponse>> PlayLobby(std::string_view kingdomId, Component* requester,
                                                     GenericCompletion<PlayLevelResponse> completion = {});
    static std::optional<PlayLevelResponse> ShippedLobby();

protected:
    std::string BasePath() const override { return "/kingdoms"; }
    std::string ContainedItemsPath() const override { return "/realms"; }
};

} // namespace warren
