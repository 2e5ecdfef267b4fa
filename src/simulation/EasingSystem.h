#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"
#include "simulation/entities/movement/EasingComponent.h"

#include <optional>
#include <vector>

namespace warren {

// Starts and stops the eases (smooth slides to a position) that were requested during the tick. A later request for the
// same entity replaces an earlier one, and a request to stop has priority over both.
class EasingSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    void QueueEase(LevelEntity& entity, QueuedEase ease);
    void QueueStopEase(LevelEntity& entity);
    bool IsQueuedToEase(const LevelEntity& entity) const;
    // Null if no ease is queued for the entity. Only valid until another ease is queued.
    const QueuedEase* GetQueuedEase(const LevelEntity& entity) const;

private:
    struct Request {
        LivingEntity entity;
        std::optional<QueuedEase> ease;
        bool isStop = false;
    };

    const Request* Find(const LevelEntity& entity) const;
    Request& FindOrAdd(LevelEntity& entity);

    std::vector<Request> _requests; // usually only a few, so a linear search is fast enough
};

} // namespace warren
