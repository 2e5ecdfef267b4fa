/*
 * Rotates the turret in step with its attack component: a rotation starts only when the attack is
 * ready for it, and the revolution is shortened by the time spent on shots.
 */
#include "simulation/entities/machines/TurretRotationalMovementComponent.h"

#include "core/FloatExtensions.h"
#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/TurretAttackComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

const Record<TurretRotationalMovementComponent>& TurretRotationalMovementComponent::Settings() {
    static const Record<TurretRotationalMovementComponent> Fields = {
        RotationalMovementComponent::Settings(),
        {"rotateSound", &TurretRotationalMovementComponent::rotateSound},
    };
    return Fields;
}

void TurretRotationalMovementComponent::OnCreate() {
    _attack = GetComponent<TurretAttackComponent>();
}

// Makes the turret rotate faster, because it stops for four shots: a whole revolution must take as
// long as the level specifies.
void TurretRotationalMovementComponent::OnUnpooled() {
    RotationalMovementComponent::OnUnpooled();
    constexpr int ShotsPerRevolution = 4;
    const int ticksPerShot = 2 * _attack->attackDurationInTicks;
    // With a level duration of 600 and an attack duration of 20, each shot takes 40, so 600 - 4 *
    // 40 = 440 remain for turning.
    SetRevolution(entity->tileObject->rotationalMovement->TickDuration() - ShotsPerRevolution * ticksPerShot,
                  IsClockwise());
}

void TurretRotationalMovementComponent::StartRotation() {
    // A refused start isn't remembered, so it takes another call once the attack is ready.
    if (_attack->isReadyForRotation)
        RotationalMovementComponent::StartRotation();
}

bool TurretRotationalMovementComponent::RotationalMovementShouldRotate() const {
    // IsEasing() lets a turn that is coming to rest finish after the toggle goes off.
    return entity->toggleComponent->isOn || IsEasing();
}

void TurretRotationalMovementComponent::RotationalMovementDidStartRotating() {
    Cues::PlaySound(*entity, rotateSound);
}

float TurretRotationalMovementComponent::RotationalMovementWillStopRotating(float endRotation) const {
    // An end at 140 degrees becomes 180, and one at 130 becomes 90.
    return NormalizedRotation(FloatExtensions::RoundNearest(endRotation, 90));
}

} // namespace warren
