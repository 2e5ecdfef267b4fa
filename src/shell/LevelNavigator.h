#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Encounter.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"
#include "engine/Task.h"

#include <optional>
#include <string>

namespace warren {

// Opens levels: `app.Navigator().PlayKingdomLevel(id)`. Each function fetches a level and opens its scene, while the
// player sees that the game is busy. Implemented by the module with these scenes, so that other modules needn't know
// the scenes.
class LevelNavigator {
public:
    virtual ~LevelNavigator() = default;

    // After PlayKingdomLevel(), ResumeKingdomPlay() and PlayKingdomLobby(), the caller must report errors to the
    // player. PlayRealmLobby() and ResumeRealmLobbyPlay() report them. The functions with "Resume" lead to where the
    // player was last.
    virtual Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId) = 0;
    virtual Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay() = 0;
    virtual Task<RequestResult<PlayLevelResponse>> PlayRealmLobby(std::string realmId) = 0;
    virtual Task<RequestResult<PlayLevelResponse>> ResumeRealmLobbyPlay() = 0;
    virtual Task<RequestResult<PlayLevelResponse>> PlayKingdomLobby(bool displayPullout = false) = 0;
    // Opens the market of a visiting trader. Afterwards the player gets to the kingdom's lobby.
    virtual void VisitMarket(const Encounter& encounter) = 0;
    // Continues with whatever the player did last. New players get the first level.
    virtual Task<std::optional<RequestFailureInfo>> ResumeLastActivity() = 0;
    // Opens the kingdom's lobby, the only level that can be played without a backend. The game restarts once the
    // backend responds. Returns false if the lobby isn't available.
    virtual bool PlayOffline() = 0;

    // Opens a level of another player. Skips unplayable levels if the filter has others.
    virtual Task<RequestResult<CommunityPlayLevelResponse>> PlayCommunityLevel(std::string filter) = 0;
    // Opens a shared level. `filter` selects the levels that follow it; if it is empty, the last filter is used again.
    virtual Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string sharingToken,
                                                                   std::string filter = {}) = 0;
    // Shows how other players play.
    virtual Task<RequestResult<LevelSessionResponse>> Spectate() = 0;
};

} // namespace warren
