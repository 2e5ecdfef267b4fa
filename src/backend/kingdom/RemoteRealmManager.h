#pragma once

#include "backend/RemotePublishableContainerManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"

namespace warren {

class RemoteRealmManager final : public RemotePublishableContainerManager<Realm, LevelPack> {
public:
    // KingdomContext knows it too before the completion runs.
    Task<RequestResult<GetRealmProgressResponse>>
    GetRealmProgress(std::string_view realmId, Component* requester,
                     GenericCompletion<GetRealmProgressResponse> completion = {});

    // The realm becomes the current one. When it turns out to be complete now, the next one is unlocked.
    Task<RequestResult<PlayLevelResponse>> PlayLobby(std::string realmId, Component* requester,
                                                     GenericCompletion<PlayLevelResponse> completion = {});
    // The one where the player was last.
    Task<RequestResult<PlayLevelResponse>> ResumeLobbyPlay(Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});

    // With levels in it.
    Task<RequestResult<LevelPack>> GenerateLevelPack(const Realm& realm);

private:
    Task<RequestResult<PlayLevelResponse>> FetchLobby(std::string realmId, Component* requester);

protected:
    std::string BasePath() const override { return "/realms"; }
    std::string ContainedItemsPath() const override { return "/levelPacks"; }
};

} // namespace warren
