/*
 * Collects requests to start or stop an ease and carries them out together. The two Queue
 * functions merge a new request into the one that the entity already has, so an entity has at most
 * one, and SyncedUpdate() applies and clears them. `isMoving` is updated when a request is made or
 * when a reset drops it.
 */
#include "simulation/EasingSystem.h"

#include "simulation/entities/destruction/DestroyComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

void EasingSystem::SyncedUpdate() {
    for (Request& request : _requests) {
        LevelEntity* entity = request.entity.Get();
        if (!entity || DestroyComponentExtensions::IsDestroyed(entity))
            continue;
        // Without a stop, `ease` is set, because only QueueEase() and QueueStopEase() add
        // requests.
        if (request.isStop)
            entity->easingComponent->StopEasing();
        else
            entity->easingComponent->Ease(std::move(*request.ease));
    }
    _requests.clear();
}

// Drops all requests. Then updates `isMoving` of their entities, because an entity with a request counts as moving.
void EasingSystem::ResetSystem() {
    // The list is emptied before the loop, so that UpdateIsMoving() no longer finds the requests.
    for (const Request& request : std::exchange(_requests, {})) {
        if (LevelEntity* entity = request.entity.Get())
            entity->UpdateIsMoving();
    }
}

void EasingSystem::QueueEase(LevelEntity& entity, QueuedEase ease) {
    FindOrAdd(entity).ease = std::move(ease);
    entity.UpdateIsMoving();
}

void EasingSystem::QueueStopEase(LevelEntity& entity) {
    FindOrAdd(entity).isStop = true;
    entity.UpdateIsMoving();
}

bool EasingSystem::IsQueuedToEase(const LevelEntity& entity) const {
    const Request* request = Find(entity);
    return request && request->ease && !request->isStop;
}

const QueuedEase* EasingSystem::GetQueuedEase(const LevelEntity& entity) const {
    const Request* request = Find(entity);
    // Unlike IsQueuedToEase(), this also returns an ease that a stop will override.
    return request && request->ease ? &*request->ease : nullptr;
}

const EasingSystem::Request* EasingSystem::Find(const LevelEntity& entity) const {
    const auto request = std::ranges::find(_requests, &entity, [](const Request& r) { return r.entity.Get(); });
    return request == _requests.end() ? nullptr : &*request;
}

EasingSystem::Request& EasingSystem::FindOrAdd(LevelEntity& entity) {
    if (const Request* request = Find(entity))
        return _requests[static_cast<size_t>(request - _requests.data())];
    return _requests.emplace_back(Request{.entity = &entity, .ease = {}});
}

} // namespace warren
