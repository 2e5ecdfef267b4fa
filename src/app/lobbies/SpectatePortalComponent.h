#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads to where one can watch others play.
class SpectatePortalComponent final : public LobbyPortal {
    void OnPlayerEntered() override { StartRoutine(Spectate()); }
    bool RemovesOthers() const override { return false; }
    Routine Spectate();
};

} // namespace warren
