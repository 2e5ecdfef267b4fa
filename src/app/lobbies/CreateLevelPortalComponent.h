#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads to the builder, and a new level.
class CreateLevelPortalComponent final : public LobbyPortal {
private:
    std::string Name() const override;
    void OnPlayerEntered() override { StartRoutine(CreateLevel()); }
    Routine CreateLevel();
};

} // namespace warren
