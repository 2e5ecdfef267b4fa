#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/movement/MoveOperation.h"

#include <string>
#include <vector>

namespace warren {

// What a step of any entity means for the rest of the level. MovementComponents report each phase of a step as it
// happens, so nothing is left for the system's own turn.
class MovementSystem final : public ISyncedUpdatableSystem {
public:
    using MovementSystemEvent = Event<LevelEntity&, MoveOperation&>;

    MovementSystemEvent onMoveOperationWillStart;
    MovementSystemEvent onMoveOperationDidStart;
    MovementSystemEvent onMoveOperationWillComplete;
    // Says who has to turn back in a hole without another end.
    Event<const std::string&> onHoleDidFail;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override {}
    void ResetSystem() override;

    void MoveOperationWillStart(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidStart(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidCancel(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationWillComplete(LevelEntity& entity, MoveOperation& operation);
    void MoveOperationDidComplete(LevelEntity& entity, MoveOperation& operation);

    // One entity at a time uses a pair of holes. Null changes nothing.
    void LockHole(LevelEntity* hole, LevelEntity* lockingEntity);
    void UnlockHole(LevelEntity* hole);
    bool IsHoleLocked(const LevelEntity& hole) const;
    bool IsHoleLockedBy(const LevelEntity& hole, const LevelEntity& other) const;
    // When the entity leaves the level.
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
