#pragma once

#include "entities/ground/EnemyComponent.h"

namespace warren {

struct MoveOperation;

// Walks where it faces, pausing between steps, and turns at the edge of the ground.
class SkeletonComponent : public EnemyComponent, public IEnvironmentSpawnListener, public ISyncedUpdatable {
public:
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;

    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

    // By the speed of the tile object: 112, 80 or 48.
    int PauseDurationInTimeScaledTicks() const { return _pauseDurationInTimeScaledTicks; }

private:
    void BeginPause();
    void CancelPause();
    void MoveOperationDidCancel(MoveOperation& operation);
    void MoveOperationDidComplete(MoveOperation& operation);
    void OnCooldownComplete();
    void OnFreezeChanged(bool isFrozen);
    void OnCharmChanged();

    int _pauseDurationInTimeScaledTicks = 0;
    int _timeScaledTicksSincePauseBegin = 0;
    bool _isPaused = false;
};

} // namespace warren
