/*
 * Picks the snowman's next action: charge at the target, turn to it, attack an obstacle, or walk
 * on. CostForEntity() prepares this choice by giving destroyable obstacles a cost of their own,
 * which is recognised again in the finished path. The attack component uses the same test for such
 * obstacles, so both agree on what may be attacked.
 */
#include "simulation/entities/enemies/SnowmanFollowComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowCostComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void SnowmanFollowComponent::ExecuteActionForPath() {
    if (IsBusy())
        return;

    AttackComponent& attack = *entity->attackComponent;
    const LevelEntity& target = *entityToFollow.Get();
    if (attack.ShouldAttackEntity(target)) {
        attack.AttackInDirection(attack.DirectionForAttack(target));
        return;
    }
    const auto path = CurrentPath();
    // Either no cell is left between the snowman and its target, or the next cell is blocked by
    // something it can't destroy. It then turns and leaves the decision to the sensor.
    if (path.size() < 3 || path[1].gCost >= BlockedNodeCost) {
        RotateTo(entity->DirectionTowards(target));
        attack.attackSensor->CheckTriggers();
        return;
    }

    // This exact cost means that the only obstacle on the cell is one that the snowman can destroy.
    const Coordinate next = path[1].coordinate;
    // The path may be out of date, so the current cost must confirm that the obstacle is still
    // there. The snowman must also be on the first cell, because the direction is taken from
    // there. CostForDestroyableBlockingEntity has to stay below BlockedNodeCost, or the branch
    // above would come first.
    if (path[1].gCost == CostForDestroyableBlockingEntity && NearestCoordinate(entity) == path[0].coordinate &&
        CostForCoordinate(next) >= CostForDestroyableBlockingEntity)
        AttackEntityOnCoordinate(next, path[0].coordinate.DirectionTowards(next));
    else
        MoveAlongPath();
}

void SnowmanFollowComponent::AttackEntityOnCoordinate(Coordinate coordinate, Direction direction) {
    for (const LevelEntity* other :
         entity->environment->EntitiesAtPosition(LevelEnvironment::CenterForCoordinate(coordinate))) {
        // One suitable entity is enough, since the charge goes along the path and not at that
        // entity. If none is suitable, nothing happens in this call.
        if (entity->attackComponent->ShouldAttackEntity(*other)) {
            entity->attackComponent->AttackInDirection(direction);
            return;
        }
    }
}

int32_t SnowmanFollowComponent::CostForEntity(const LevelEntity& other) const {
    return IsDestroyableBlockingEntity(other) ? CostForDestroyableBlockingEntity
                                              : FollowComponent::CostForEntity(other);
}

bool SnowmanFollowComponent::IsDestroyableBlockingEntity(const LevelEntity& other) const {
    // Flat entities and charmable ones that aren't enemies are left out. An entity without a
    // charmable component has no side, so it needs no enemy check.
    return other.followCostComponent && other.followCostComponent->baseCost >= BlockedNodeCost &&
           DestroyComponentExtensions::IsDestroyComponentEnabled(&other) &&
           other.destroyComponent->ShouldDestroyByEntity(*entity) && !FlatnessComponentExtensions::IsFlat(&other) &&
           (!other.charmableComponent || entity->charmableComponent->IsEnemy(&other));
}

} // namespace warren
