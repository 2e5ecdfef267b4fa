#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Turns its entity on the spot. Switched off, it eases to an angle where it can rest. Angles are degrees, clockwise
// from north, from 0 to 360.
class RotationalMovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    static constexpr int EaseTickDuration = 21; // time-scaled

    bool canRotate = true;
    bool canReverse = true; // by what it meets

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

    // What blocks it wants it to turn that way. Once a tick at most.
    void Reverse(bool isClockwise);

    // What blocks it on its way to rest sends it to the resting angle before.
    void ReverseEase();

    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // From 0 up to but not including 360, to 4 decimals.
    static float NormalizedRotation(float rotation);

protected:
    void SetRevolution(int timeScaledTicks, bool isClockwise);

    virtual bool RotationalMovementShouldRotate() const { return true; }
    virtual void RotationalMovementDidStartRotating() {}
    virtual void RotationalMovementDidRotateTo(float) {}
    // Gives the angle to rest at.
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

    // Angles are measured from the start of the revolution, which keeps them free of drift.
    int _ticksPerRevolution = 0;
    int _ticksRotatingInDirection = 0;
    float _startRotation = 0;

    float _desiredRotation = 0;
    float _easeStartRotation = 0;
    float _easeDiffToDesired = 0;
    int _easeTicksElapsed = 0;
};

// Null entities are asked too. The blade of a rotating saw turns with its rod.
namespace RotationalMovementComponentExtensions {

bool HasRotationalMovement(const LevelEntity* entity);
bool HasActiveRotationalMovement(const LevelEntity* entity);
bool HasEasingRotationalMovement(const LevelEntity* entity);

} // namespace RotationalMovementComponentExtensions

} // namespace warren
