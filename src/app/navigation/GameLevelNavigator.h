#pragma once

#include "engine/Event.h"
#include "engine/Routine.h"
#include "shell/LevelNavigator.h"

#include <functional>
#include <string>

namespace warren {

class App;

// Opens levels of the kingdom and of other players, and returns to where the player was before.
class GameLevelNavigator final : public LevelNavigator {
public:
    explicit GameLevelNavigator(App& app);

    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId) override;
    Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay() override;
    Task<RequestResult<PlayLevelResponse>> PlayRealmLobby(std::string realmId) override;
    Task<RequestResult<PlayLevelResponse>> ResumeRealmLobbyPlay() override;
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLobby(bool displayPullout) override;
    void VisitMarket(const Encounter& encounter) override;
    Task<std::optional<RequestFailureInfo>> ResumeLastActivity() override;
    bool PlayOffline() override;

    Task<RequestResult<CommunityPlayLevelResponse>> PlayCommunityLevel(std::string filter) override;
    Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string sharingToken, std::string filter) override;
    Task<RequestResult<LevelSessionResponse>> Spectate() override;

private:
    Task<RequestResult<PlayLevelResponse>>
    OrOpenSurroundings(Task<RequestResult<PlayLevelResponse>> opening,
                       std::function<Task<RequestResult<PlayLevelResponse>>()> leave);
    static Task<RequestResult<PlayLevelResponse>> Readable(Task<RequestResult<PlayLevelResponse>> opening);
    Routine ResumeAsLoggedIn();

    App& _app;
    Subscription _loginComplete;
};

} // namespace warren
