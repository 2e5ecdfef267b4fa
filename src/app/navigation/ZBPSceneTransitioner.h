#pragma once

#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {
class App;
}

// The ways into levels, lobbies and what other players have built. Whoever comes through a portal is seen to step out
// of its other end.
namespace warren::ZBPSceneTransitioner {

void TransitionToKingdomPlayScene(App& app, const PlayLevelResponse& response);

// The menu opens at once, unless there is something else to see.
void TransitionToKingdomLobbyScene(App& app, const PlayLevelResponse& response, bool displayPullout = false);

void TransitionToRealmLobbyScene(App& app, const PlayLevelResponse& response);

// The filter says which levels come after it.
void TransitionToCommunityPlayScene(App& app, const PlayLevelResponse& response, const std::string& levelFilter);

void TransitionToSpectateScene(App& app, const LevelSessionResponse& session);
// These, over and over.
void TransitionToSpectateScene(App& app, const Level& level, const std::vector<UserLevelSession>& sessions);

// To the market first, if the response carries an encounter. The player continues to the level from there.
void TransitionToEncounterSceneIfNeeded(App& app, const PlayLevelResponse& response,
                                        std::function<void()> onContinueToLevel);

} // namespace warren::ZBPSceneTransitioner
