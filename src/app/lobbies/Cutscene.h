#pragma once

#include "engine/Routine.h"

#include <memory>
#include <vector>

namespace warren {

class LobbyScene;

// A short play that a lobby shows when it opens, while the player can't move: the rabbit steps out of the portal it
// came through. Its actions are set up before anything is seen, and then played one after the other.
class Cutscene {
public:
    class ICutsceneAction {
    public:
        virtual ~ICutsceneAction() = default;

        // The level stands, but nobody sees it yet.
        virtual void OnCutsceneSetup(LobbyScene& lobby) = 0;
        virtual Routine Play(LobbyScene& lobby) = 0;
    };

    std::vector<std::unique_ptr<ICutsceneAction>> actions;

    void SetUp(LobbyScene& lobby);
    // The cutscene must live until the end.
    Routine Play(LobbyScene& lobby);
};

} // namespace warren
