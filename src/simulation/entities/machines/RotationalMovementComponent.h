#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Rotates its entity on the spot. When it is switched off, it turns smoothly to an angle at which it can rest. Angles
// are in degrees from 0 to 360, clockwise from north.
class RotationalMovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    static constexpr int EaseTickDuration = 21; // in time-scaled ticks

    bool canRotate = true;
    bool canReverse = true; // whether obstacles can turn the rotation around

    static const Record<RotationalMovementComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.rotationalMovementComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !canRotate || (!_isRotating && !_isEasing && !_isPendingReversal); }

    float Rotation() const { return _rotation; }
    bool IsRotating() const { return _isRotating; }
    bool IsEasing() const { return _isEasing; }
    bool IsClockwise() const { return _degreesPerTimeScaledTick > 0; }

    virtual void StartRotation();
    void StopRotation();
    void RotateTo(float rotation);

    // Called when something is in the way: changes the direction of rotation, but only once per tick.
    void Reverse(bool isClockwise);

    // Turns back to the previous resting angle, because something blocks the way to the next one.
    void ReverseEase();

    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // Converts an angle to the range from 0 to below 360, rounded to 4 decimals.
    static float NormalizedRotation(float rotation);

protected:
    void SetRevolution(int timeScaledTicks, bool isClockwise);

    virtual bool RotationalMovementShouldRotate() const { return true; }
    virtual void RotationalMovementDidStartRotating() {}
    virtual void RotationalMovementDidRotateTo(float) {}
    // Returns the angle at which to rest.
    virtual float RotationalMovementWillStopRotating(float endRotation) const { return endRotation; }
    virtual void RotationalMovementDidStopRotating() {}

private:
    void UpdateRotation(int timeScaledTicks);
    void UpdateEase();
    void EaseTo(float rotation);
    void BeginRevolution();

    float _degreesPerTimeScaledTick = 0;
    float _rotation = 0;
    bool _isRotating = false;
    bool _isEasing = false;
    bool _isPendingReversal = false;

    // Angles are calculated from the start of the revolution, so that rounding errors don't add up.
    int _ticksPerRevolution = 0;
    int _ticksRotatingInDirection = 0;
    float _startRotation = 0;

    float _desiredRotation = 0;
    float _easeStartRotation = 0;
    float _easeDiffToDesired = 0;
    int _easeTicksElapsed = 0;
};

// All functions accept null. The blade of a rotating saw has the rotation of its rod.
namespace RotationalMovementComponentExtensions {

bool HasRotationalMovement(const LevelEntity* entity);
bool HasActiveRotationalMovement(const LevelEntity* entity);
bool HasEasingRotationalMovement(const LevelEntity* entity);

} // namespace RotationalMovementComponentExtensions

} // namespace warren
