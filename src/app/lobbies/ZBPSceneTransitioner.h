#pragma once

#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"

#include <functional>
#include <string>
#include <vector>

// The ways into levels, lobbies and what other players have built. Whoever comes through a portal is seen to step out
// of its other end.
namespace warren::ZBPSceneTransitioner {

void TransitionToKingdomPlayScene(const PlayLevelResponse& response);

// The menu opens at once, unless there is something else to see.
void TransitionToKingdomLobbyScene(const PlayLevelResponse& response, bool displayPullout = false);

void TransitionToRealmLobbyScene(const PlayLevelResponse& response);

// The filter says which levels come after it.
void TransitionToCommunityPlayScene(const PlayLevelResponse& response, const std::string& levelFilter);

void TransitionToSpectateScene(const LevelSessionResponse& session);
// These, over and over.
void TransitionToSpectateScene(const Level& level, const std::vector<UserLevelSession>& sessions);

// When the backend has sent one along with a level, the player comes by there first.
void TransitionToEncounterSceneIfNeeded(const PlayLevelResponse& response, std::function<void()> onContinueToLevel);

} // namespace warren::ZBPSceneTransitioner
