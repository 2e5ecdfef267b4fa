#pragma once

#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {
class App;
}

// Opens the scenes for levels, lobbies and recorded rounds. If the player came through a portal, the rabbit steps out
// at its other end.
namespace warren::ZBPSceneTransitioner {

void TransitionToKingdomPlayScene(App& app, const PlayLevelResponse& response);

// `displayPullout` opens the menu, after the cutscene if there is one.
void TransitionToKingdomLobbyScene(App& app, const PlayLevelResponse& response, bool displayPullout = false);

void TransitionToRealmLobbyScene(App& app, const PlayLevelResponse& response);

// `levelFilter` decides which levels follow.
void TransitionToCommunityPlayScene(App& app, const PlayLevelResponse& response, const std::string& levelFilter);

void TransitionToSpectateScene(App& app, const LevelSessionResponse& session);
// Shows the recorded sessions of the level again and again.
void TransitionToSpectateScene(App& app, const Level& level, const std::vector<UserLevelSession>& sessions);

// If the response contains an encounter, opens a market, from which the player continues to the level. Otherwise calls
// `onContinueToLevel` immediately.
void TransitionToEncounterSceneIfNeeded(App& app, const PlayLevelResponse& response,
                                        std::function<void()> onContinueToLevel);

} // namespace warren::ZBPSceneTransitioner
