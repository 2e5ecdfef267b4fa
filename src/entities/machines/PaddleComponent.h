#pragma once

#include "entities/EntityComponent.h"

namespace warren {

class PistonComponent;

// What a piston pushes with.
class PaddleComponent : public EntityComponent,
                        public ISyncedUpdatable,
                        public IEnvironmentRemoveListener,
                        public IEnvironmentSetUpListener {
public:
    // Null when the paddle has lost it.
    PistonComponent* piston = nullptr;

    void TakeSlots(ComponentSlots& slots) override;
    void OnPool() override;
    void OnEnvironmentSetUpComplete() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

    void DetachFromPiston();

private:
    bool _isOnMovingGround = true; // until it has looked
};

} // namespace warren
