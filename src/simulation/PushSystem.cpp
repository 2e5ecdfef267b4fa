/*
 * Remembers pushers and calls CompletePush on them in the system's update, in the order in which
 * they were queued.
 */
#include "simulation/PushSystem.h"

#include "simulation/entities/collision/PushComponent.h"

namespace warren {

void PushSystem::QueuePushComplete(LevelEntity* pusher) {
    if (pusher)
        _completed.emplace_back(pusher);
}

void PushSystem::SyncedUpdate() {
    for (const LivingEntity& pusher : _completed) {
        // The pusher may be gone or without a pushComponent by now, and is then skipped.
        if (const LevelEntity* entity = pusher.Get(); entity && entity->pushComponent)
            entity->pushComponent->CompletePush();
    }
    _completed.clear();
}

} // namespace warren
