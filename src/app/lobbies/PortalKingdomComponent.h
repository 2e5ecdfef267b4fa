#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads back to the kingdom's lobby.
class PortalKingdomComponent final : public LobbyPortal {
    bool LeadsOn() const override;
    void OnPlayerEntered() override;
    Routine PlayKingdomLobby();
};

} // namespace warren
