/*
 * Turns an entity at constant speed while it is switched on and eases it to a resting angle when
 * it is switched off. SyncedUpdate drives both phases through UpdateRotation, and each new angle
 * passes through RotateTo, which stores it and informs the subclass. Rotating and easing exclude
 * each other: StartRotation cancels an ease, and StopRotation ends the rotation before it begins
 * one. The sign of _degreesPerTimeScaledTick holds the direction for both phases. OnUnpooled must
 * run before the first update, because it sets the speed.
 */
#include "simulation/entities/machines/RotationalMovementComponent.h"

#include "core/Direction.h"
#include "core/EaseFunction.h"
#include "core/FloatExtensions.h"
#include "engine/Record.h"
#include "engine/Reproducible.h"
#include "simulation/entities/LevelEntity.h"

#include <cassert>

namespace warren {

const Record<RotationalMovementComponent>& RotationalMovementComponent::Settings() {
    static const Record<RotationalMovementComponent> Fields = {
        Component::Settings(),
        {"canRotate", &RotationalMovementComponent::canRotate},
        {"canReverse", &RotationalMovementComponent::canReverse},
    };
    return Fields;
}

// Leaves out the speed and the start of the revolution, because OnUnpooled sets them anew.
void RotationalMovementComponent::OnPool() {
    _rotation = 0;
    _isRotating = false;
    _isEasing = false;
    _isPendingReversal = false;
    _desiredRotation = 0;
    _easeStartRotation = 0;
    _easeDiffToDesired = 0;
    _easeTicksElapsed = 0;
}

void RotationalMovementComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    _rotation = NormalizedRotation(entity->tileObject->StartRotation());
    BeginRevolution();

    // Replaces a missing or invalid movement in the tile object, because other components read it, too.
    auto& movement = entity->tileObject->rotationalMovement;
    if (!movement || movement->TickDuration() == 0) {
        // Read before emplace() discards the old movement, so that one with a duration of 0 still
        // keeps its direction. A missing movement becomes clockwise.
        const bool isClockwise = !movement || movement->IsClockwise();
        movement.emplace();
        movement->speed = 1;
        movement->isClockwise = isClockwise;
    }
    SetRevolution(movement->TickDuration(), movement->IsClockwise());
}

void RotationalMovementComponent::SetRevolution(int timeScaledTicks, bool isClockwise) {
    assert(timeScaledTicks > 0);
    _ticksPerRevolution = timeScaledTicks;
    // With 100 ticks per revolution this gives 3.6 degrees per tick, negative when
    // counterclockwise.
    const float speed = FloatExtensions::Round(360 / static_cast<float>(timeScaledTicks), 4);
    _degreesPerTimeScaledTick = isClockwise ? speed : -speed;
}

float RotationalMovementComponent::NormalizedRotation(float rotation) {
    const float rounded = FloatExtensions::Round(DirectionExtensions::ClampRotation(rotation), 4);
    // Rounding can lift an angle just below 360, such as 359.99997, to 360 itself. It becomes 0,
    // so that equal directions also compare as equal in RotateTo.
    return rounded < 360 ? rounded : 0;
}

void RotationalMovementComponent::RotateTo(float rotation) {
    const float normalized = NormalizedRotation(rotation);
    if (normalized == _rotation)
        return;
    // Stored before the hook runs, so that overrides already see the new angle in Rotation().
    _rotation = normalized;
    RotationalMovementDidRotateTo(normalized);
}

void RotationalMovementComponent::BeginRevolution() {
    _startRotation = _rotation;
    _ticksRotatingInDirection = 0;
}

void RotationalMovementComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!canRotate)
        return;
    // Cleared before the movement, so that an obstacle met during this update can reverse the
    // rotation again.
    _isPendingReversal = false;
    if (RotationalMovementShouldRotate())
        UpdateRotation(timeScaledTicks);
}

void RotationalMovementComponent::UpdateRotation(int timeScaledTicks) {
    if (_isRotating) {
        _ticksRotatingInDirection += timeScaledTicks;
        // Starting again at 0 puts the entity exactly on _startRotation, so the rounding error of
        // the speed never outlasts one revolution.
        if (_ticksRotatingInDirection >= _ticksPerRevolution)
            _ticksRotatingInDirection = 0;
        RotateTo(_startRotation + _degreesPerTimeScaledTick * static_cast<float>(_ticksRotatingInDirection));
    } else if (_isEasing) {
        _easeTicksElapsed += timeScaledTicks;
        UpdateEase();
    }
}

void RotationalMovementComponent::StartRotation() {
    if (!canRotate)
        return;
    // An ease may have been interrupted, so the revolution starts from whatever angle was reached.
    BeginRevolution();
    _isRotating = true;
    Wake();
    _isEasing = false;
    RotationalMovementDidStartRotating();
}

void RotationalMovementComponent::StopRotation() {
    if (_isEasing)
        return;
    // The subclass picks the resting angle. If the entity is already there, no ease is needed.
    const float restingRotation = RotationalMovementWillStopRotating(_rotation);
    _isRotating = false;
    if (restingRotation == _rotation)
        return;
    _isEasing = true;
    Wake();
    _easeTicksElapsed = 0;
    EaseTo(restingRotation);
}

// Starts to turn smoothly from the current angle to `rotation`, by the shorter way.
void RotationalMovementComponent::EaseTo(float rotation) {
    _easeStartRotation = _rotation;
    _desiredRotation = rotation;
    _easeDiffToDesired = rotation - _rotation;
    // From 350 to 0 the difference is -350, which becomes 10: the ease runs up to 360, and
    // RotateTo turns that into 0.
    if (_easeDiffToDesired < -180)
        _easeDiffToDesired += 360;
    else if (_easeDiffToDesired > 180)
        _easeDiffToDesired -= 360;
}

void RotationalMovementComponent::UpdateEase() {
    if (_easeTicksElapsed >= EaseTickDuration || _easeDiffToDesired == 0) {
        _isEasing = false;
        // The last step takes the target itself instead of a calculated angle, so that the entity
        // rests on it exactly.
        RotateTo(_desiredRotation);
        RotationalMovementDidStopRotating();
        return;
    }
    const float progress = static_cast<float>(_easeTicksElapsed) / EaseTickDuration;
    const float rotation = _easeStartRotation + Easing::Quadratic::Out(progress) * _easeDiffToDesired;
    RotateTo(IsClockwise() ? FloatExtensions::Ceil(rotation, 4) : FloatExtensions::Floor(rotation, 4));
}

void RotationalMovementComponent::Reverse(bool isClockwise) {
    if (!canRotate || !canReverse || _isPendingReversal || isClockwise == IsClockwise())
        return;
    // Blocks further reversals until the next SyncedUpdate. It also keeps IsIdle false, so that
    // the update which clears it is still due.
    _isPendingReversal = true;
    Wake();
    // Must come before the sign changes. At 90 degrees, 25 ticks after starting from 0 at 3.6 per
    // tick, a changed sign alone would make the entity jump to 270.
    BeginRevolution();
    _degreesPerTimeScaledTick = -_degreesPerTimeScaledTick;
    if (_isRotating)
        UpdateRotation(1);
    else
        StopRotation();
}

// Changes only the target of the running ease, which still ends at the same time.
void RotationalMovementComponent::ReverseEase() {
    if (!_isEasing)
        return;
    constexpr float Step = 45;
    const bool wasClockwise = _easeDiffToDesired > 0;
    // A clockwise ease towards 0 gets the target -45, which is normalized to 315. A
    // counterclockwise one towards 315 gets 360, which becomes 0.
    const float before = _desiredRotation + (wasClockwise ? -Step : Step);
    EaseTo(NormalizedRotation(FloatExtensions::RoundNearest(before, Step)));
    // Makes the direction agree with the new ease. If the old ease ran against the direction of
    // rotation, the two agree already.
    if (wasClockwise == IsClockwise())
        _degreesPerTimeScaledTick = -_degreesPerTimeScaledTick;
}

int32_t RotationalMovementComponent::StateHash() const {
    return FloatHash(_rotation);
}

std::string RotationalMovementComponent::StateDescription() const {
    return FloatExtensions::ToString(_rotation);
}

namespace RotationalMovementComponentExtensions {

bool HasRotationalMovement(const LevelEntity* entity) {
    return entity && entity->rotationalMovementComponent;
}

bool HasActiveRotationalMovement(const LevelEntity* entity) {
    return HasRotationalMovement(entity) && entity->rotationalMovementComponent->IsRotating();
}

bool HasEasingRotationalMovement(const LevelEntity* entity) {
    return HasRotationalMovement(entity) && entity->rotationalMovementComponent->IsEasing();
}

} // namespace RotationalMovementComponentExtensions

} // namespace warren
