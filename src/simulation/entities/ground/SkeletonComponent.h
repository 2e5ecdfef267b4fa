#pragma once

#include "simulation/entities/ground/EnemyComponent.h"

namespace warren {

struct MoveOperation;

// Walks straight on, with a pause after each step, and turns around at the edge of the ground.
class SkeletonComponent : public EnemyComponent, public IEnvironmentSpawnListener, public ISyncedUpdatable {
public:
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;

    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_isPaused; }

private:
    void BeginPause();
    void CancelPause();
    void OnMoveCancelled(const MoveOperation& operation);
    void OnCooldownComplete();
    void OnFreezeChanged(bool isFrozen);
    void OnCharmChanged();

    int _pauseDurationInTimeScaledTicks = 0; // depends on the speed of the tile object
    int _timeScaledTicksSincePauseBegin = 0;
    bool _isPaused = false;
};

} // namespace warren
