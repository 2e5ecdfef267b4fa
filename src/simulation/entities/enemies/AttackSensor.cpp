/*
 * Turns contacts of one collider into attack targets and attacks. A contact first passes
 * WantsContact(), which turns away colliders of the attacker itself. OnContact() then drops the
 * target on exit, and otherwise runs the same check that CheckTriggers() runs for everything in
 * contact at once. The attack system keeps track of the targets, while the attack component
 * decides whom to attack and in which direction.
 */
#include "simulation/entities/enemies/AttackSensor.h"

#include "simulation/AttackSystem.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"

namespace warren {

void AttackSensor::OnCreate() {
    mainCollider = GetComponent<ColliderComponent>();
}

bool AttackSensor::WantsContact(CollisionPhase, ColliderComponent& other) {
    if (other.entity != entity)
        return true;
    entity->environment->collisionSystem->IgnoreCollision(mainCollider, &other);
    return false;
}

void AttackSensor::OnContact(CollisionPhase phase, LevelEntity& other) {
    if (phase == CollisionPhase::Exit)
        entity->environment->attackSystem->RemoveTarget(*entity, other);
    else
        AddTargetOrInvokeAttackIfNeeded(other);
}

unsigned AttackSensor::AddTargetOrInvokeAttackIfNeeded(LevelEntity& other) {
    if (&other == entity)
        return Ignored;

    unsigned result = None;
    AttackSystem& system = *entity->environment->attackSystem;
    AttackComponent& attack = *entity->attackComponent;
    // An entity that is already a target isn't added again, but still goes on to the attack check
    // below. One call can therefore return 2, 4, or both as 6.
    if (!system.IsTargeting(*entity, other) && attack.ShouldActiveAttackDestroyEntity(other)) {
        system.AddTarget(*entity, other);
        result |= TargetAdded;
    }
    if (system.ShouldInvokeAttack(*entity, other)) {
        attack.AttackInDirection(attack.DirectionForAttack(other));
        result |= AttackBegan;
    }
    return result;
}

unsigned AttackSensor::CheckTriggers() {
    if (!mainCollider->IsInWorld())
        return None;

    // Updates the collider and its contacts, because the sensor may have been moved since the last collision step.
    mainCollider->UpdatePosition();
    entity->environment->overlapWorld.Settle(mainCollider->Id());

    CollisionComponentExtensions::FindEntitiesInContact(mainCollider, _entitiesInContact);
    unsigned result = None;
    for (LevelEntity* other : _entitiesInContact)
        result |= AddTargetOrInvokeAttackIfNeeded(*other);
    return result;
}

} // namespace warren
