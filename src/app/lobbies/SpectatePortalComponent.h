#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads to the recorded rounds of other players.
class SpectatePortalComponent final : public LobbyPortal {
    void OnPlayerEntered() override { StartRoutine(Spectate()); }
    bool RemovesOthers() const override { return false; }
    Routine Spectate();
};

} // namespace warren
