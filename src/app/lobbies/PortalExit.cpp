#include "app/lobbies/PortalExit.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/OpenWays.h"

namespace warren {

// Replaces the rabbit by one that starts in the portal. The new rabbit gets the id of the old one, so that the recorded
// round can be replayed like any other.
bool BeginInPortal(LevelEnvironment& lobby, Coordinate portal, Direction exit) {
    if (!lobby.localPlayer)
        return false;
    const TileObjectPtr rabbit = lobby.localPlayer->tileObject->Clone();
    if (!OpenWays::Connect(lobby.Definition(), *lobby.entityPool, rabbit->startCoordinate,
                           portal.CoordinateInDirection(exit)))
        return false;
    rabbit->startCoordinate = portal;
    rabbit->SetStartDirection(exit);
    lobby.RemoveEntity(*lobby.localPlayer);
    lobby.AddLevelEntity(rabbit);
    return true;
}

} // namespace warren
