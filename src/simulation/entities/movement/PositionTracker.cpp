/*
 * Moves an entity and remembers two things about its movement: where it was before the current
 * tick, and which cell the follow system last heard of. UpdatePosition sets the position and wakes
 * the tracker once the entity has left that cell. SyncedUpdate then reports the old and the new
 * cell as soon as the entity is well inside the new one. The translation queries compare the
 * present position with the remembered one, and yield zero or no direction in a tick without a
 * move.
 */
#include "simulation/entities/movement/PositionTracker.h"

#include "core/VectorExtensions.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <cmath>

namespace warren {

void PositionTracker::OnPool() {
    _positionBeforeTick.reset();
    _lastNearestCoordinate.reset();
}

void PositionTracker::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // The spawn position is the start for this tick, so that being placed in the level doesn't
    // look like a move.
    _positionBeforeTick = entity->WorldCenter();
    _tickOfMove = CurrentTick();
    // Outside an environment the coordinate stays empty. IsKnownAt then returns false for an
    // entity with collisions, so its first cell gets reported later.
    if (entity->IsInEnvironment())
        _lastNearestCoordinate = entity->tileObject->startCoordinate;
}

int PositionTracker::CurrentTick() const {
    return entity->environment ? entity->environment->gameplayTick : 0;
}

// -- Notifying the follow system

void PositionTracker::SyncedUpdate(int, int) {
    if (IsIdle() || entity->environment->followSystem->skipUpdates)
        return;
    const Coordinate coordinate = LevelEnvironment::CoordinateAt(entity->WorldCenter());
    if (!HasEnteredCell(coordinate))
        return;

    FollowSystem& followSystem = *entity->environment->followSystem;
    // Both cells are queued, as the entity now blocks the new one and has freed the old one.
    followSystem.QueueChangedFollowCostCoordinate(coordinate);
    if (_lastNearestCoordinate)
        followSystem.QueueChangedFollowCostCoordinate(*_lastNearestCoordinate);
    _lastNearestCoordinate = coordinate;
}

// Whether the entity is well inside the cell, not just over its border.
bool PositionTracker::HasEnteredCell(Coordinate coordinate) const {
    // With a collider radius of 0.4, the centre must be within 0.2 of the cell's centre. A cell is
    // left only at 0.5, so an entity that wavers on a border doesn't cause a report each time.
    const float distance = entity->DistanceTo(LevelEnvironment::CenterForCoordinate(coordinate));
    return distance <= entity->collisionComponent->ColliderRadius() * 0.5f;
}

bool PositionTracker::IsIdle() const {
    return IsKnownAt(entity->WorldCenter());
}

// Always true for entities without collisions: they never block a path, so their cells needn't be reported.
bool PositionTracker::IsKnownAt(Vector2 position) const {
    if (!entity->collisionComponent)
        return true;
    if (!_lastNearestCoordinate)
        return false;
    const Vector2 way = position - LevelEnvironment::CenterForCoordinate(*_lastNearestCoordinate);
    // Both axes must be within the limit: an offset of (0.3, -0.45) is still in the known cell,
    // while (0.5, 0) is not.
    return std::abs(way.x) < 0.5f && std::abs(way.y) < 0.5f;
}

// -- Moving the entity

void PositionTracker::UpdatePosition(Vector2 position) {
    // Only the first move of a tick stores the start, so several moves add up. Going from x = 1 to
    // 1.1 and then to 1.25 in the same tick gives a translation of 0.25.
    if (const int tick = CurrentTick(); tick != _tickOfMove) {
        _positionBeforeTick = entity->WorldCenter();
        _tickOfMove = tick;
    }
    const Vector2 rounded = VectorExtensions::Round(position, 4);
    entity->Owner().SetPosition(VectorExtensions::With(rounded, 0));
    // The colliders are updated only after the entity has its new position.
    for (ColliderComponent* collider : entity->colliders)
        collider->UpdatePosition();
    if (!IsKnownAt(rounded))
        Wake();
    WakeCentred();
}

// Wakes the entity and everything that stands on it: they may have to be centred on their grounds again.
void PositionTracker::WakeCentred() const {
    if (GroundedComponentExtensions::GroundEntityToCenterTo(entity, false))
        entity->Wake();
    if (!entity->groundComponent)
        return;
    for (LevelEntity* grounded : entity->groundComponent->GroundedEntities())
        grounded->Wake();
}

// Also stamps the current tick, so UpdatePosition stores no new start until the next one. Further
// moves in this tick therefore don't count as translation either.
void PositionTracker::ClearTranslation() {
    _positionBeforeTick.reset();
    _tickOfMove = CurrentTick();
}

Vector2 PositionTracker::LastFrameTranslation() const {
    // A stamp from an earlier tick means that the entity hasn't moved in this one, so the old
    // start must not be used.
    if (!_positionBeforeTick || _tickOfMove != CurrentTick())
        return {};
    return VectorExtensions::Round(entity->WorldCenter() - *_positionBeforeTick, 4);
}

bool PositionTracker::HasTranslation() const {
    // The tolerance keeps tiny shifts from counting as movement and yielding a direction.
    return !VectorExtensions::EqualsWithTolerance(LastFrameTranslation(), {}, 2);
}

Direction PositionTracker::TranslationDirection() const {
    return HasTranslation() ? DirectionExtensions::ToDirection(LastFrameTranslation()) : Direction::None;
}

Direction8 PositionTracker::TranslationDirection8() const {
    return HasTranslation() ? DirectionExtensions::ToDirection8(LastFrameTranslation()) : Direction8::None;
}

bool PositionTracker::IsTranslatingTowards(Vector2 position) const {
    // Without the first check, Direction::None could match a position that has no direction from
    // the entity.
    return HasTranslation() && TranslationDirection() == entity->DirectionTowards(position);
}

bool PositionTracker::IsTranslatingTowards(const LevelEntity& other) const {
    return IsTranslatingTowards(other.WorldCenter());
}

} // namespace warren
