#pragma once

#include "engine/Event.h"
#include "simulation/entities/LevelEntity.h"

#include <string>

namespace warren {

struct MoveOperation;

// The exit of a level, or a door to another level. Entities that enter an exit are removed from the level.
class PortalComponent : public EntityComponent, public IEnvironmentSetUpListener {
public:
    bool isEndGoal = true;
    bool disableRemove = false; // if true, the portal stays open after a win
    std::string openSound;
    std::string idleSound;
    std::string onEnterSound;
    std::string closedSound;

    LevelEntityEvent onEntityEntered;

    static const Record<PortalComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.portalComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;

    // Closes the portal if the level has a portal gem: picking that up opens it.
    void OnEnvironmentSetUpComplete() override;

    bool IsOpen() const { return !_isClosed; }
    void Open();
    void Close();

    bool IsEnteringPortal(const MoveOperation& operation) const;

    // Makes the local player leave a portal in the direction from which the player came.
    static void RejectPlayerFromPortal(LevelEnvironment& environment);

private:
    void TakeWaitingPlayer();
    void OnEntered(LevelEntity& other);
    void RefuseIfClosed(const LevelEntity& other, const MoveOperation& operation) const;
    void EndRound(LevelEntity& player);

    bool _isClosed = false;
    Subscription _willStart;
    Subscription _willComplete;
};

} // namespace warren
