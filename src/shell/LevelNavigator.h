#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Encounter.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"
#include "engine/Task.h"

#include <optional>
#include <string>

namespace warren {

// The ways into levels: `app.Ways().PlayKingdomLevel(id)`. Each fetches a level and opens its scene; the
// player sees that the game is busy. The room that has the scenes provides them, and nobody else needs to know those.
class LevelNavigator {
public:
    virtual ~LevelNavigator() = default;

    // Only the ways to a realm's lobby say themselves what went wrong. Who resumes goes to where he was last.
    virtual Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId) = 0;
    virtual Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay() = 0;
    virtual Task<RequestResult<PlayLevelResponse>> PlayRealmLobby(std::string realmId) = 0;
    virtual Task<RequestResult<PlayLevelResponse>> ResumeRealmLobbyPlay() = 0;
    virtual Task<RequestResult<PlayLevelResponse>> PlayKingdomLobby(bool displayPullout = false) = 0;
    // To somebody who has come with something to sell, and from there to the kingdom's lobby.
    virtual void VisitMarket(const Encounter& encounter) = 0;
    // To whatever the player did last; at first to the first level.
    virtual Task<std::optional<RequestFailureInfo>> ResumeLastActivity() = 0;
    // Without a backend: there is one place to walk about in. Once the backend answers, the game begins anew. False
    // when not even that place is known.
    virtual bool PlayOffline() = 0;

    // What other players have built. A level that can't be played is passed over when there are others of the sort.
    virtual Task<RequestResult<CommunityPlayLevelResponse>> PlayCommunityLevel(std::string filter) = 0;
    // After it come levels of that sort; without a filter, of the sort that was played last.
    virtual Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string sharingToken,
                                                                   std::string filter = {}) = 0;
    // Watches how they play.
    virtual Task<RequestResult<LevelSessionResponse>> Spectate() = 0;
};

} // namespace warren
