/*
 * Sets up both lists of a cutscene in one pass, but plays only the given list, each action after
 * the last has ended.
 */
#include "app/lobbies/Cutscene.h"

namespace warren {

void Cutscene::SetUp(LobbyScene& lobby) {
    for (const Actions* part : {&actions, &asides}) {
        for (const auto& action : *part)
            action->OnCutsceneSetup(lobby);
    }
}

Routine Cutscene::Play(const Actions& actions, LobbyScene& lobby) {
    for (const auto& action : actions)
        co_await action->Play(lobby);
}

} // namespace warren
