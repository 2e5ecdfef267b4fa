#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads into a level pack: to its first level that the player hasn't won yet.
class LinkedLevelPackComponent final : public LobbyPortal {
public:
    static std::string GetTileObjectIdForLevelPackId(std::string_view id) { return "level_pack." + std::string(id); }
    static std::string GetLevelPackIdFromTileObjectId(std::string_view id) { return LinkOf(id); }

private:
    bool LeadsOn() const override;
    void Dress() override;
    void OnPlayerEntered() override;
    Routine PlayLevelPackId(std::string packId);
};

} // namespace warren
