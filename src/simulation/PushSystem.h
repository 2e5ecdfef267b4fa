#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Ends pushes at the end of the tick in which the pusher's own move ended.
class PushSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void QueuePushComplete(LevelEntity* pusher);

    void SyncedUpdate() override;
    void ResetSystem() override { _completed.clear(); }

private:
    std::vector<LivingEntity> _completed;
};

} // namespace warren
