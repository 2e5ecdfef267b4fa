#pragma once

#include "engine/Routine.h"

#include <memory>
#include <vector>

namespace warren {

class LobbyScene;

// A short play that a lobby shows when it opens: the rabbit steps out of the portal it came through. All is set up
// before anything is seen, and then played one after the other.
class Cutscene {
public:
    class ICutsceneAction {
    public:
        virtual ~ICutsceneAction() = default;

        // The level stands, but nobody sees it yet.
        virtual void OnCutsceneSetup(LobbyScene& lobby) = 0;
        virtual Routine Play(LobbyScene& lobby) = 0;
    };

    using Actions = std::vector<std::unique_ptr<ICutsceneAction>>;

    Actions actions; // while the player can't move
    Actions asides;  // afterwards, while he may already do something else

    bool IsEmpty() const { return actions.empty() && asides.empty(); }
    void SetUp(LobbyScene& lobby);
    // The cutscene must live until the end.
    static Routine Play(const Actions& actions, LobbyScene& lobby);
};

} // namespace warren
