#pragma once

#include "app/lobbies/LobbyScene.h"

namespace warren {

// The lobby with the portals to the realms. The portals are open if the player is logged in.
class KingdomLobbyScene final : public LobbyScene {
    void ProcessPortals() override;
    std::string NameByAuthor() const override;
};

} // namespace warren
