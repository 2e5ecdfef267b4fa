/*
 * Fires at a steady interval in the direction the turret currently faces. The first shot comes
 * when the level has finished spawning, and from then on SyncedUpdate() counts down to the next
 * one. Each shot sets the countdown anew, to a quarter of the time of a full turn.
 */
#include "simulation/entities/destruction/TurretComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"

namespace warren {

namespace {

// A turret that doesn't turn shoots as often as a slow one.
int TimeScaledTicksPerTurn(const TileObject& turret) {
    // A missing movement and one with a duration of 0 are treated alike. Without the fallback the
    // interval would be 0, and the turret would shoot at every update.
    const RotationalMovement* movement = turret.GetRotationalMovement();
    const int duration = movement ? movement->TickDuration() : 0;
    return duration > 0 ? duration : RotationalMovement{{1}, {}}.TickDuration();
}

} // namespace

const Record<TurretComponent>& TurretComponent::Settings() {
    static const Record<TurretComponent> Fields = {
        Component::Settings(),
        {"subterraneanProjectileDisplayOffset", &TurretComponent::subterraneanProjectileDisplayOffset},
    };
    return Fields;
}

void TurretComponent::OnCreate() {
    if (entity->groundComponent) {
        // Subscribed once at creation, so pooling doesn't add a second handler. The shooter
        // component restores the ordinary offset in its own OnPool().
        entity->groundComponent->onBecomeGround.AddForever([this] {
            entity->projectileShooterComponent->projectileDisplayOffset = subterraneanProjectileDisplayOffset;
        });
    }
}

void TurretComponent::OnPool() {
    _timeScaledTicksUntilAttack = 0;
}

// Makes the first interval one update longer, because this turret's update in the current tick is still to come.
void TurretComponent::OnEnvironmentSpawnComplete(LevelEnvironment& environment) {
    AttackAndQueueNextAttack();
    // With an interval of 48 and updates of 2 ticks, the countdown starts at 50 and is back at 48
    // after this tick's update.
    _timeScaledTicksUntilAttack += environment.SyncedDeltaTicks();
}

void TurretComponent::SyncedUpdate(int, int timeScaledTicks) {
    _timeScaledTicksUntilAttack -= timeScaledTicks;
    // The countdown may fall below 0. The next interval starts from its full length, without
    // subtracting the excess.
    if (_timeScaledTicksUntilAttack <= 0)
        AttackAndQueueNextAttack();
}

void TurretComponent::AttackAndQueueNextAttack() {
    const float rotation = entity->rotationalMovementComponent->Rotation();
    entity->attackComponent->AttackInDirection(DirectionHelper::DirectionFromRotation(rotation));
    // A full turn of 400 ticks gives a shot every 100 ticks. The division drops any remainder.
    _timeScaledTicksUntilAttack = TimeScaledTicksPerTurn(*entity->tileObject) / 4;
}

} // namespace warren
