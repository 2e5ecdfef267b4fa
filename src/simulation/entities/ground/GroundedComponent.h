#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

struct MoveOperation;

// Keeps an entity at the centre of the ground under it, if there is any. The entity gets stuck if something sticky lies
// there. A character can struggle free by trying to walk.
class GroundedComponent : public EntityComponent, public ISyncedUpdatable {
public:
    LevelEntity* groundEntityToCenterTo = nullptr;
    bool isStuck = false;
    std::string stuckSound;

    Event<> onStuck;

    static const Record<GroundedComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundedComponent, this); }
    int PoolPriority() const override { return PoolPriority::GroundedComponent; }
    void OnPool() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_isAttemptingToUnstick; }
    bool ShouldStopUpdates() override;

    // Leaves the previous ground and moves the entity to the centre of the new one. Null leaves
    // the entity without ground.
    void GroundTo(LevelEntity* groundEntity);
    void UngroundFrom(LevelEntity* groundEntity);

    bool CanUnstick() const;
    bool IsAttemptingToUnstick() const { return _isAttemptingToUnstick; }

    // Call this when a stuck entity tries to move. Does nothing if `stickyEntity` is null or the
    // entity is already struggling.
    void OnStuckMoveOperation(MoveOperation& moveOperation, LevelEntity* stickyEntity);

private:
    void BeginStruggle(Direction direction, const LevelEntity& stickyEntity);

    bool _isAttemptingToUnstick = false;
    int _timeScaledTicksSinceStuckAnimationStart = 0;
    int _stuckAnimationDurationInTimeScaledTicks = 0;
};

// Both functions accept null.
namespace GroundedComponentExtensions {

// The ground under an entity. If `includeGroundedDelegate` is true and the entity is a part of another one, returns the
// ground under its owner. For the paddle of a piston, this is the ground under the piston.
LevelEntity* GroundEntityToCenterTo(const LevelEntity* entity, bool includeGroundedDelegate);
bool IsGrounded(const LevelEntity* entity);

} // namespace GroundedComponentExtensions

} // namespace warren
