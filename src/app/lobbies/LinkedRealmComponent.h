/*
 * Converts between realm ids and tile object ids, and declares the portal that plugs the way to a
 * realm's lobby into LobbyPortal's hooks.
 */
#pragma once

#include "app/lobbies/LobbyPortal.h"
#include "engine/Routine.h"

namespace warren {

// Leads to the lobby of a realm.
class LinkedRealmComponent final : public LobbyPortal {
public:
    static std::string GetTileObjectIdForRealmId(std::string_view realmId) { return "realm." + std::string(realmId); }
    // A realm id must not contain a dot, because LinkOf() stops at the second one: "realm.a.b"
    // gives "a".
    static std::string GetRealmIdFromTileObjectId(std::string_view id) { return LinkOf(id); }

private:
    bool LeadsOn() const override;
    void Dress() override;
    void OnPlayerEntered() override;
    Routine PlayRealmLobby(std::string realmId);
};

} // namespace warren
