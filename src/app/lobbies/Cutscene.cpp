#include "app/lobbies/Cutscene.h"

namespace warren {

void Cutscene::SetUp(LobbyScene& lobby) {
    for (const auto& action : actions)
        action->OnCutsceneSetup(lobby);
}

Routine Cutscene::Play(LobbyScene& lobby) {
    for (const auto& action : actions)
        co_await action->Play(lobby);
}

} // namespace warren
