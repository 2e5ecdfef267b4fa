#pragma once

#include "backend/records/PlayLevel.h"

// The ways into the lobbies. Whoever comes through a portal is seen to step out of its other end.
namespace warren::ZBPSceneTransitioner {

// The menu opens at once, unless there is something else to see.
void TransitionToKingdomLobbyScene(const PlayLevelResponse& response, bool displayPullout = false);

void TransitionToRealmLobbyScene(const PlayLevelResponse& response);

} // namespace warren::ZBPSceneTransitioner
