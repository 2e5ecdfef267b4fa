#pragma once

#include "engine/Routine.h"

#include <memory>
#include <vector>

namespace warren {

class LobbyScene;

// A short scene that plays when a lobby opens, for example the rabbit steps out of the portal it came through. All
// actions are set up before the lobby becomes visible, and then played one after the other.
class Cutscene {
public:
    class ICutsceneAction {
    public:
        virtual ~ICutsceneAction() = default;

        // Called when the level is loaded, but not visible yet.
        virtual void OnCutsceneSetup(LobbyScene& lobby) = 0;
        virtual Routine Play(LobbyScene& lobby) = 0;
    };

    using Actions = std::vector<std::unique_ptr<ICutsceneAction>>;

    Actions actions; // played first, while the player can't move
    Actions asides;  // played after `actions`, while the player can already move

    bool IsEmpty() const { return actions.empty() && asides.empty(); }
    void SetUp(LobbyScene& lobby);
    // The cutscene that owns `actions` must live until the routine ends.
    static Routine Play(const Actions& actions, LobbyScene& lobby);
};

} // namespace warren
