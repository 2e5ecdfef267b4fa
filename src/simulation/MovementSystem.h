#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/movement/MoveOperation.h"

#include <string>
#include <vector>

namespace warren {

// Handles what a step of any entity means for the rest of the level. MovementComponents report each stage of a step
// immediately, so the system's own update has nothing to do.
class MovementSystem final : public ISyncedUpdatableSystem {
public:
    using MovementSystemEvent = Event<LevelEntity&, MoveOperation&>;

    MovementSystemEvent onMoveOperationWillStart;
    MovementSystemEvent onMoveOperationDidStart;
    MovementSystemEvent onMoveOperationWillComplete;
    // Raised when an entity has to turn back in a hole, because the hole has no other end. The argument is a message
    // for the log.
    Event<const std::string&> onHoleDidFail;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override {}
    void ResetSystem() override;

    void MoveOperationWillStart(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidStart(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidCancel(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationWillComplete(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidComplete(LevelEntity& entity, MoveOperation& operation);

    // Locks a pair of holes, because only one entity can use it at a time. Both functions do
    // nothing if the hole is null.
    void LockHole(LevelEntity* hole, LevelEntity* lockingEntity);
    void UnlockHole(LevelEntity* hole);
    bool IsHoleLocked(const LevelEntity& hole) const;
    bool IsHoleLockedBy(const LevelEntity& hole, const LevelEntity& other) const;
    // Call this when the entity leaves the level.
    void UnlockHolesLockedBy(const LevelEntity& entity);

    void RemoveSlipSoundForEntity(const LevelEntity& entity);

private:
    struct HoleLock {
        LivingEntity hole;
        LivingEntity lockingEntity;
    };

    void MoveOperationDidEnd(LevelEntity& entity, MoveOperation& operation);
    void RememberTouchedGround(const LevelEntity* landing);
    const HoleLock* FindLock(const LevelEntity& hole) const;

    std::vector<HoleLock> _holeLocks;
};

} // namespace warren
