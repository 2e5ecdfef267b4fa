/*
 * Takes a dying entity out of play first and out of the level later. EntityWillDestroy() halts it,
 * cuts its links, shows and sounds its end, and disables most of its components.
 * EntityDidDestroy() only notes it in `_removals` and reports the affected cells to the follow
 * system. SyncedUpdate() then works through that list, and Remove() raises the second event while
 * the entity is still in the level.
 */
#include "simulation/DestroySystem.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/OffGroundComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using namespace DestroyComponentExtensions;

namespace {

void StopMoving(const LevelEntity& entity) {
    if (!entity.movementComponent)
        return;
    // Clears both the running operation and the one waiting behind it, so that neither is left on
    // the dead entity.
    entity.movementComponent->SetCurrentMoveOperation(nullptr);
    entity.movementComponent->queuedMoveOperation = nullptr;
}

void UnlinkEntity(LevelEntity& entity) {
    // The switch is turned off first, and the links are cut only after that.
    if (entity.switchComponent && entity.switchComponent->isOn && entity.switchComponent->turnOffOnDestroy)
        entity.switchComponent->SwitchByEntity(&entity);
    if (entity.linkableComponent)
        entity.linkableComponent->UnlinkAll();
    if (entity.toggleComponent)
        entity.toggleComponent->UnlinkFromSwitches();
}

bool LeavesAshes(const LevelEntity& entity) {
    const MaterialType material = entity.kind.materialType;
    return material == MaterialType::Player || material == MaterialType::Enemy || material == MaterialType::Wood;
}

// An off-ground destroyer is checked first and only splashes. Fire shows its own decal, and only
// for materials that leave ashes. In all other cases, the particles and the decal are those of the
// entity. Wood that burns therefore gets the decal of the fire, not its own.
void DisplayDestruction(const LevelEntity& destroyer, const LevelEntity& entity) {
    if (OffGroundComponentExtensions::IsOffGroundObject(&destroyer)) {
        destroyer.offGroundComponent->SpawnSplashParticles();
    } else if (destroyer.GetObstacleType() == ObstacleType::Fire) {
        if (LeavesAshes(entity))
            DisplayDestroyDecal(destroyer);
    } else {
        DisplayDestroyParticles(entity);
        DisplayDestroyDecal(entity);
    }
}

// Whether the component stays active: a dead entity is still displayed, can be touched, and
// slides on to its destination.
bool StaysActiveAfterDeath(const LevelEntity& entity, const EntityComponent& component) {
    return &component == &entity || &component == entity.mainCollider || &component == entity.easingComponent ||
           &component == entity.skeletonAnimationComponent || &component == entity.spriteAnimationComponent ||
           &component == entity.destroyComponent;
}

void DisableComponents(const LevelEntity& entity) {
    for (EntityComponent* component : entity.components) {
        // Components of another owner are left alone, even though they are in the list.
        if (&component->Owner() != &entity.Owner() || StaysActiveAfterDeath(entity, *component))
            continue;
        // Updatable components are only told to skip their updates. The others are disabled.
        if (auto* updatable = ComponentCast<ISyncedUpdatable>(*component))
            updatable->skipUpdates = true;
        else
            component->SetEnabled(false);
    }
}

} // namespace

void DestroySystem::EntityWillDestroy(LevelEntity& destroyer, LevelEntity& entity) {
    StopMoving(entity);
    EffectComponentExtensions::ClearEffects(entity);
    UnlinkEntity(entity);

    AttackComponentExtensions::PlayAttackHitSoundIfNeeded(&destroyer);
    PlayDestroySoundIfNeeded(entity, destroyer);
    DisplayDestroyCloudsIfNeeded(entity);
    // Explosions do their damage at once, so other entities may be hit within this call, before
    // the steps below have run for this one.
    ExplosionComponentExtensions::ExplodeIfNeeded(entity, destroyer);
    DisplayDestruction(destroyer, entity);
    environment.movementSystem->RemoveSlipSoundForEntity(entity);

    // Comes after the steps that still work with the components. Listeners of the event find the
    // entity already disabled.
    DisableComponents(entity);
    onEntityWillDestroy.Raise(&destroyer, entity);
}

void DestroySystem::EntityDidDestroy(LevelEntity& destroyer, LevelEntity& entity) {
    const auto coordinate = NearestCoordinate(&entity);
    if (!coordinate)
        return;
    _removals.push_back({&destroyer, &entity});

    // The cell of the entity and the one where it would have landed can differ, for example during
    // a hop, so both are reported.
    environment.followSystem->QueueChangedFollowCostCoordinate(*coordinate);
    if (const auto landing = NearestCoordinate(MovementComponentExtensions::ProjectedLandingEntity(&entity)))
        environment.followSystem->QueueChangedFollowCostCoordinate(*landing);
}

// Removing an entity may destroy others, which adds them to the list. The loop removes them, too.
void DestroySystem::SyncedUpdate() {
    // Goes by index and passes a copy, because Remove() may append to the list. The vector may
    // then reallocate, which would leave iterators and references to its elements dangling. If
    // removing the only entry adds a second one, the size is read again and the loop goes on with
    // i = 1.
    for (size_t i = 0; i < _removals.size(); ++i)
        Remove(Removal(_removals[i]));
    _removals.clear();
}

void DestroySystem::Remove(const Removal& removal) {
    LevelEntity* entity = removal.entity.Get();
    if (!entity)
        return;
    onEntityDidDestroy.Raise(removal.destroyer, *entity);
    Cues::Tell(Cue::Kind::Tileset, *entity, entity->entityName);
    environment.movementSystem->UnlockHolesLockedBy(*entity);
    // The entities that this one touches, including floating objects on which it stood, or onto which it was hopping.
    std::vector<LevelEntity*> touched;
    // Collected before the removal, while the contacts can still be found. The floating objects
    // are told to lift only afterwards, when the entity has left the level.
    CollisionComponentExtensions::FindEntitiesInContact(entity, touched);
    environment.RemoveEntity(*entity);
    for (const LevelEntity* other : touched) {
        if (other->floatableComponent)
            other->floatableComponent->LiftIfEmpty();
    }
}

} // namespace warren
