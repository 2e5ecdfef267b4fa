/*
 * Moves an entity to a position in two phases. QueueEaseIntoPosition() stops the running ease and
 * hands a QueuedEase to the easing system; once Ease() has received it, SyncedUpdate() advances
 * `_positioner` and writes the result to the position tracker. The end is deferred too: the last
 * update queues a stop and doesn't clear `_isEasing` itself. Queries go through NextEaser(), which
 * prefers a queued ease to the running one.
 */
#include "simulation/entities/movement/EasingComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "simulation/EasingSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/StateHash.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>
#include <utility>

namespace warren {

float QueuedEase::Distance() const {
    return VectorExtensions::DistanceTo(startPosition, endPosition);
}

VectorEaser QueuedEase::ToEaser() const {
    return {{startPosition.x, startPosition.y}, {endPosition.x, endPosition.y}, timeScaledTicks, easeFunction};
}

const Record<EasingComponent>& EasingComponent::Settings() {
    static const Record<EasingComponent> Fields = {
        Component::Settings(),
        {"preventEaseOnAdd", &EasingComponent::preventEaseOnAdd},
        {"stopUpdates", &EasingComponent::stopUpdates},
    };
    return Fields;
}

void EasingComponent::OnCreate() {
    // StopUpdates() and QueueEaseIntoPosition() both change `stopUpdates`, so the configured value
    // is kept for OnPool() to restore.
    _originalStopUpdates = stopUpdates;
}

void EasingComponent::OnPool() {
    StopEasing();
    stopUpdates = _originalStopUpdates;
}

void EasingComponent::SyncedUpdate(int, int timeScaledTicks) {
    // A finished ease stays in place until it is stopped, so this check keeps it from completing
    // twice.
    if (!_isEasing || _positioner.IsComplete())
        return;

    const Vector3 position = _positioner.Update(static_cast<float>(timeScaledTicks));
    entity->positionTracker->UpdatePosition({position.x, position.y});
    if (!_positioner.IsComplete())
        return;

    // The stop is queued first, so an ease that the callback queues comes after it. The callback
    // is moved out before it runs, because queuing a new ease clears `_onComplete`, which would
    // destroy the function during its own call.
    entity->environment->easingSystem->QueueStopEase(*entity);
    if (const auto onComplete = std::exchange(_onComplete, {}))
        onComplete();
}

bool EasingComponent::ShouldStopUpdates() {
    return stopUpdates && !EasingComponentExtensions::IsEasingIntoPosition(entity);
}

int32_t EasingComponent::StateHash() const {
    // Covers the ease in `_positioner`; a queued one has no effect on the hash until Ease() has
    // started it.
    return RoundedPositionHash(entity->WorldCenter()) ^ FloatHash(_positioner.elapsed) ^
           FloatHash(_positioner.tickDuration);
}

std::string EasingComponent::StateDescription() const {
    return VectorExtensions::Description(entity->WorldCenter()) + " " + FloatExtensions::ToString(_positioner.elapsed) +
           "/" + FloatExtensions::ToString(_positioner.tickDuration);
}

void EasingComponent::Ease(QueuedEase ease) {
    _positioner = ease.ToEaser();
    _onComplete = std::move(ease.onComplete);
    _isEasing = true;
    Wake();
    entity->UpdateIsMoving();
}

// Drops the callback without calling it, so an ease that is cut short doesn't report completion.
// An ease that still waits in the easing system isn't touched here.
void EasingComponent::StopEasing() {
    _positioner.Reset();
    _onComplete = {};
    _isEasing = false;
    entity->UpdateIsMoving();
}

void EasingComponent::StopUpdates() {
    stopUpdates = true;
    Wake();
}

Vector2 EasingComponent::EaseStartPosition() const {
    const Vector3 start = NextEaser().start;
    return {start.x, start.y};
}

Vector2 EasingComponent::EaseEndPosition() const {
    const Vector3 end = NextEaser().end;
    return {end.x, end.y};
}

Direction EasingComponent::EaseDirection() const {
    return NextEaser().Direction();
}

Vector2 EasingComponent::FuturePosition(float ticksFromNow) const {
    const Vector3 position = NextEaser().FuturePosition(ticksFromNow);
    return {position.x, position.y};
}

float EasingComponent::TicksUntilComplete() const {
    return NextEaser().TicksUntilComplete();
}

VectorEaser EasingComponent::NextEaser() const {
    // Outside an environment there is no easing system to ask, so the queries answer from a
    // default easer.
    if (!entity->IsInEnvironment())
        return {};
    const QueuedEase* queued = entity->environment->easingSystem->GetQueuedEase(*entity);
    return queued ? queued->ToEaser() : _positioner;
}

namespace EasingComponentExtensions {

bool IsEasingIntoPosition(const LevelEntity* entity) {
    if (!entity)
        return false;
    return entity->easingComponent->IsEasing() ||
           (entity->IsInEnvironment() && entity->environment->easingSystem->IsQueuedToEase(*entity));
}

bool IsEasingIntoPosition(const LevelEntity* entity, Vector2 position) {
    return IsEasingIntoPosition(entity) &&
           VectorExtensions::EqualsWithTolerance(entity->easingComponent->EaseEndPosition(), position, 4);
}

int EaseDurationInTicks(const LevelEntity& entity, Vector2 position) {
    // At 0.75 tiles the result is 12 * 0.75 = 9. A distance of 0.25 gives 3, which is raised to 6,
    // and 2 tiles give 24, which is cut to 12.
    const float duration = EasingComponent::MaxDurationInTicks * entity.DistanceTo(position);
    return std::clamp(FloatExtensions::RoundToInt(duration), EasingComponent::MinDurationInTicks,
                      EasingComponent::MaxDurationInTicks);
}

bool QueueEaseIntoPosition(LevelEntity& entity, Vector2 position, EaseFunction easeFunction,
                           std::optional<int> tickDuration, std::function<void()> onComplete) {
    EasingComponent& easing = *entity.easingComponent;
    // Comes before the distance check, so even a call that returns false ends the running ease.
    // The new callback isn't called in that case.
    easing.StopEasing();
    if (VectorExtensions::EqualsWithTolerance(entity.WorldCenter(), position, 4))
        return false;

    // A component with `stopUpdates` set may no longer be tracked for updates. It has to be
    // tracked again, or the ease would start but not advance.
    if (std::exchange(easing.stopUpdates, false) && !entity.environment->IsSyncedUpdatableComponentTracked(easing))
        entity.environment->AddSyncedUpdatableComponent(easing);

    // An explicit duration isn't clamped: 30 stays 30, while the default lies between 6 and 12.
    const int ticks = tickDuration.value_or(EaseDurationInTicks(entity, position));
    entity.environment->easingSystem->QueueEase(entity, {.timeScaledTicks = static_cast<float>(ticks),
                                                         .startPosition = entity.WorldCenter(),
                                                         .endPosition = position,
                                                         .onComplete = std::move(onComplete),
                                                         .easeFunction = easeFunction});
    return true;
}

bool QueueEaseIntoCoordinate(LevelEntity& entity, Coordinate coordinate, std::optional<int> tickDuration,
                             std::function<void()> onComplete) {
    return QueueEaseIntoPosition(entity, LevelEnvironment::CenterForCoordinate(coordinate), EaseFunction::QuadraticOut,
                                 tickDuration, std::move(onComplete));
}

bool QueueEaseIntoNearestCoordinate(LevelEntity& entity, std::optional<int> tickDuration,
                                    std::function<void()> onComplete) {
    return QueueEaseIntoCoordinate(entity, LevelEnvironment::CoordinateAt(entity.WorldCenter()), tickDuration,
                                   std::move(onComplete));
}

} // namespace EasingComponentExtensions

} // namespace warren
