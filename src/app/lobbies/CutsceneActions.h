#pragma once

#include "app/lobbies/Cutscene.h"
#include "backend/records/Progress.h"
#include "core/Coordinate.h"
#include "core/Direction.h"
#include "level/TileObject.h"

#include <string>

namespace warren {

// The rabbit comes out of a portal.
class ExitPortalAction final : public Cutscene::ICutsceneAction {
public:
    ExitPortalAction(Coordinate start, Direction exit) : startCoordinate(start), exitDirection(exit) {}

    Coordinate startCoordinate; // the position of the portal
    Direction exitDirection;

    void OnCutsceneSetup(LobbyScene& lobby) override;
    Routine Play(LobbyScene& lobby) override;

private:
    bool _comesOut = false;
};

// Opens the wall of a portal that was closed until now, while the camera shows it.
class AnimatePortalWallOpenAction final : public Cutscene::ICutsceneAction {
public:
    AnimatePortalWallOpenAction(std::string portal, std::string transitionPortal)
        : portalId(std::move(portal)), transitionPortalId(std::move(transitionPortal)) {}

    std::string portalId;
    std::string transitionPortalId; // where the rabbit comes out; the camera returns there

    void OnCutsceneSetup(LobbyScene& lobby) override;
    Routine Play(LobbyScene& lobby) override;
};

// Puts a gem on the arch of a portal, for a level pack that the player has won.
class AnimatePortalGemGetAction final : public Cutscene::ICutsceneAction {
public:
    AnimatePortalGemGetAction(std::string portal, size_t gem, ProgressState state)
        : portalId(std::move(portal)), gemIndex(gem), progressState(state) {}

    std::string portalId;
    size_t gemIndex;
    ProgressState progressState;

    void OnCutsceneSetup(LobbyScene& lobby) override;
    Routine Play(LobbyScene& lobby) override;
};

// The reward for a pack appears in front of its portal.
class DisplayRewardSpawnAction final : public Cutscene::ICutsceneAction {
public:
    explicit DisplayRewardSpawnAction(std::string packId) : levelPackId(std::move(packId)) {}

    std::string levelPackId;

    void OnCutsceneSetup(LobbyScene& lobby) override;
    Routine Play(LobbyScene& lobby) override;

private:
    TileObjectPtr _reward;
};

} // namespace warren
