#include "simulation/entities/movement/RushRule.h"

#include "core/FloatExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using namespace MovementComponentExtensions;

namespace {

// Whether the mover will be destroyed when it touches the attacker. Then it won't be thrown back.
bool WillDestroyOnContact(const LevelEntity& attacker, const LevelEntity& mover) {
    const AttackComponent* attack = attacker.attackComponent;
    return attack && attack->attacksOnContact && attack->isAttacking && attack->ShouldActiveAttackDestroyEntity(mover);
}

bool IsPushingAway(const LevelEntity& mover, const LevelEntity& other) {
    return mover.pushComponent && mover.pushComponent->IsPushing(other) && CurrentMoveOperation(&other);
}

// Whether another entity stands on the landing, will arrive there, or will throw the mover back.
bool IsTaken(const LevelEntity* landing, LevelEntity& mover) {
    const float radius = mover.collisionComponent->ColliderRadius();
    const bool isRabbit = mover.GetSpecialType() == SpecialType::Rabbit;

    for (LevelEntity* other : mover.environment->EntitiesWithinRadius(radius, ProjectedLandingPosition(&mover))) {
        if (other == &mover || (isRabbit && other->GetSpecialType() == SpecialType::Rabbit))
            continue;
        if (!other->collisionComponent || !other->collisionComponent->IsCompatibleForRecoil(mover))
            continue;
        if (ProjectedLandingEntity(other) == landing)
            return true;
        if (CurrentLandingEntity(other) == landing && !IsPushingAway(mover, *other))
            return true;
        if (other->collisionComponent->ShouldRecoilCollidingEntity(mover) && !WillDestroyOnContact(*other, mover))
            return true;
    }
    return false;
}

// Whether the entities that are being pushed can finish their steps early, too.
bool ShouldRushPushedEntities(const LevelEntity& pusher, Direction direction) {
    if (!pusher.pushComponent)
        return true;
    for (const LivingEntity& pushed : pusher.pushComponent->entitiesBeingPushed) {
        const LevelEntity* other = pushed.Get();
        const MoveOperation* step = CurrentMoveOperation(other);
        if (!step || step->tileDirection != direction)
            continue;
        if (step->type != MoveOperation::Type::Move || !other->movementComponent->ShouldRushCurrentMoveOperation())
            return false;
    }
    return true;
}

} // namespace

bool ShouldRush(LevelEntity& entity) {
    MoveOperation& step = *CurrentMoveOperation(&entity);
    if (!step.IsRushable())
        return false;

    entity.environment->moveLandingProjector->ProjectAgainIfOffGround(step);
    const LevelEntity* landing = step.ProjectedLandingEntity();
    if (!landing && !(entity.characterComponent && entity.characterComponent->CanUseLandPotion())) {
        const GroundComponent* ground = entity.groundComponent;
        return ground && (ground->isGround || ground->WillBeGround());
    }
    // Doesn't rush a step that ends in a hole, on ice or in a portal, because a quick player could then skip them.
    if (step.FindSequel() != MoveOperation::Sequel::None || IsMovingOutHole(&entity))
        return false;
    if (IsTaken(landing, entity))
        return false;

    constexpr int MinTicksBeforeOperationRushable = 1;
    return step.positionEaser &&
           FloatExtensions::RoundToInt(step.positionEaser->elapsed) >= MinTicksBeforeOperationRushable &&
           ShouldRushPushedEntities(entity, step.tileDirection);
}

} // namespace warren
