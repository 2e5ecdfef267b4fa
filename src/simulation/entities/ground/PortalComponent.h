#pragma once

#include "engine/Event.h"
#include "simulation/entities/LevelEntity.h"

#include <string>

namespace warren {

struct MoveOperation;

// Where a level ends, or a door to another one. Whatever enters an end goal leaves the level.
class PortalComponent : public EntityComponent, public IEnvironmentSetUpListener {
public:
    bool isEndGoal = true;
    bool disableRemove = false; // it stays after a win
    std::string openSound;
    std::string idleSound;
    std::string onEnterSound;
    std::string closedSound;

    LevelEntityEvent onEntityEntered;

    static const Record<PortalComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.portalComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;

    // A portal waits for its gem when the level has one.
    void OnEnvironmentSetUpComplete() override;

    bool IsOpen() const { return !_isClosed; }
    void Open();
    void Close();

    bool IsEnteringPortal(const MoveOperation& operation) const;

    // Sends the local player back out of the portal that it came into.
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
