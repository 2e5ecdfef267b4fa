#include "simulation/entities/movement/PositionTracker.h"

#include "core/VectorExtensions.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

void PositionTracker::OnPool() {
    _lastFramePosition.reset();
    _lastNearestCoordinate.reset();
}

void PositionTracker::OnUnpooled() {
    EntityComponent::OnUnpooled();
    _lastFramePosition = entity->WorldCenter();
    if (entity->IsInEnvironment())
        _lastNearestCoordinate = entity->tileObject->startCoordinate;
}

void PositionTracker::SyncedUpdate(int, int) {
    _lastFramePosition = entity->WorldCenter();

    // What followers can walk through costs them nothing wherever it is.
    if (!entity->collisionComponent || entity->environment->followSystem->skipUpdates)
        return;
    const Coordinate coordinate = LevelEnvironment::CoordinateAt(entity->WorldCenter());
    if (coordinate == _lastNearestCoordinate || !HasEnteredCell(coordinate))
        return;

    FollowSystem& followSystem = *entity->environment->followSystem;
    followSystem.QueueChangedFollowCostCoordinate(coordinate);
    if (_lastNearestCoordinate)
        followSystem.QueueChangedFollowCostCoordinate(*_lastNearestCoordinate);
    _lastNearestCoordinate = coordinate;
}

// Not at its border, but well inside.
bool PositionTracker::HasEnteredCell(Coordinate coordinate) const {
    const float distance = entity->DistanceTo(LevelEnvironment::CenterForCoordinate(coordinate));
    return distance <= entity->collisionComponent->ColliderRadius() * 0.5f;
}

// Where nothing moves it, and followers know where it is.
bool PositionTracker::IsIdle() const {
    return _lastFramePosition == entity->WorldCenter() &&
           (!entity->collisionComponent ||
            _lastNearestCoordinate == LevelEnvironment::CoordinateAt(entity->WorldCenter()));
}

void PositionTracker::UpdatePosition(Vector2 position) {
    const Vector2 rounded = VectorExtensions::Round(position, 4);
    entity->Owner().SetPosition({rounded.x, rounded.y, 0});
    for (ColliderComponent* collider : entity->colliders)
        collider->UpdatePosition();
    Wake();
    WakeSeated();
}

// The entity and what stands on it look whether they still stand on the middle of their ground.
void PositionTracker::WakeSeated() const {
    entity->Wake();
    if (!entity->groundComponent)
        return;
    for (LevelEntity* grounded : entity->groundComponent->GroundedEntities())
        grounded->Wake();
}

void PositionTracker::ClearTranslation() {
    _lastFramePosition.reset();
    Wake();
}

Vector2 PositionTracker::LastFrameTranslation() const {
    return _lastFramePosition ? VectorExtensions::Round(entity->WorldCenter() - *_lastFramePosition, 4) : Vector2();
}

bool PositionTracker::HasTranslation() const {
    return !VectorExtensions::EqualsWithTolerance(LastFrameTranslation(), {}, 2);
}

Direction PositionTracker::TranslationDirection() const {
    return HasTranslation() ? DirectionExtensions::ToDirection(LastFrameTranslation()) : Direction::None;
}

Direction8 PositionTracker::TranslationDirection8() const {
    return HasTranslation() ? DirectionExtensions::ToDirection8(LastFrameTranslation()) : Direction8::None;
}

bool PositionTracker::IsTranslatingTowards(Vector2 position) const {
    return HasTranslation() && TranslationDirection() == entity->DirectionTowards(position);
}

bool PositionTracker::IsTranslatingTowards(const LevelEntity& other) const {
    return IsTranslatingTowards(other.WorldCenter());
}

} // namespace warren
