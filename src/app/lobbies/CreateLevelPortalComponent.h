#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Opens the builder with a new level.
class CreateLevelPortalComponent final : public LobbyPortal {
private:
    void OnPlayerEntered() override { StartRoutine(CreateLevel()); }
    Routine CreateLevel();
};

} // namespace warren
