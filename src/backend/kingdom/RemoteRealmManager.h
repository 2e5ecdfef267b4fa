#pragma once

#include "backend/RemotePublishableContainerManager.h"
#include "backend/records/Kingdom.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"

namespace warren {

class RemoteRealmManager final : public RemotePublishableContainerManager<Realm, LevelPack> {
public:
    // The progress is stored in KingdomContext before the completion runs.
    Task<RequestResult<GetRealmProgressResponse>>
    GetRealmProgress(std::string_view realmId, Component* requester,
                     GenericCompletion<GetRealmProgressResponse> completion = {});

    // Makes the realm the current one. Unlocks the next realm if this one has just been completed.
    Task<RequestResult<PlayLevelResponse>> PlayLobby(std::string realmId, Component* requester,
                                                     GenericCompletion<PlayLevelResponse> completion = {});
    // Returns the lobby where the player was last.
    Task<RequestResult<PlayLevelResponse>> ResumeLobbyPlay(Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});

    // Creates a level pack with copies of the players' best-rated levels.
    Task<RequestResult<LevelPack>> GenerateLevelPack(const Realm& realm);

private:
    Task<RequestResult<PlayLevelResponse>> FetchLobby(std::string realmId, Component* requester);

protected:
    std::string BasePath() const override { return "/realms"; }
    std::string ContainedItemsPath() const override { return "/levelPacks"; }
};

} // namespace warren
