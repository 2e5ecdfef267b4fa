#pragma once

#include "entities/LivingEntity.h"
#include "simulation/SimulationSystem.h"

#include <vector>

namespace warren {

struct QueuedEase;

// Starts and stops the eases that were asked for during the tick, stops first: who asks for both in one tick gets no
// ease. A later ease of an entity replaces an earlier one.
class EasingSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    const QueuedEase* QueueEase(LevelEntity& entity, QueuedEase ease);
    void QueueStopEase(LevelEntity& entity);
    bool IsQueuedToEase(const LevelEntity& entity) const;
    const QueuedEase* GetQueuedEase(const LevelEntity& entity) const;

private:
    std::vector<LivingEntity> _entities; // that wait for their ease to start or to stop, in the order of asking
};

} // namespace warren
