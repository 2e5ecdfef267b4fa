#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

struct MoveOperation;

// Stands on the centre of a ground, or on none. On ground that carries something sticky it gets stuck; a character
// struggles free when it tries to walk.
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

    // Leaves the ground before and moves to the centre of the new one. Null leaves it without ground.
    void GroundTo(LevelEntity* groundEntity);
    void UngroundFrom(LevelEntity* groundEntity);

    bool CanUnstick() const;
    bool IsAttemptingToUnstick() const { return _isAttemptingToUnstick; }

    // A stuck entity tried to move. Nothing when `stickyEntity` is null or it struggles already.
    void OnStuckMoveOperation(MoveOperation& moveOperation, LevelEntity* stickyEntity);

private:
    void BeginStruggle(Direction direction, const LevelEntity& stickyEntity);

    bool _isAttemptingToUnstick = false;
    int _timeScaledTicksSinceStuckAnimationStart = 0;
    int _stuckAnimationDurationInTimeScaledTicks = 0;
};

// Both bear null.
namespace GroundedComponentExtensions {

// The ground under an entity. With the delegate, a part answers for its owner: a paddle for its piston, the saw on a
// rod for the rod.
LevelEntity* GroundEntityToCenterTo(const LevelEntity* entity, bool includeGroundedDelegate);
bool IsGrounded(const LevelEntity* entity);

} // namespace GroundedComponentExtensions

} // namespace warren
