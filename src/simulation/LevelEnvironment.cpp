/*
 * Keeps the set of entities in a level consistent. An entity comes from the pool, is entered in
 * the lists by order, id, cell and collider, is placed on its ground, and is announced last.
 * Removal goes the other way: listeners and systems let go of the entity while it can still be
 * looked up, then Unregister() takes it out of the lists, and RemoveEntity() returns it to the
 * pool. Batches are sorted before they are added, and colliders get ranks from the same order, so
 * that equal levels give equal lists.
 */
#include "simulation/LevelEnvironment.h"

#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "level/GameState.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/LevelMending.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/AttackSystem.h"
#include "simulation/CollisionSystem.h"
#include "simulation/DestroySystem.h"
#include "simulation/EasingSystem.h"
#include "simulation/ExplosionSystem.h"
#include "simulation/FollowSystem.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/MovementSystem.h"
#include "simulation/ProjectileSystem.h"
#include "simulation/PushSystem.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/GroundedDelegateComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/OffGround.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Whether the cue belongs to a shot after the player has won. Such cues are suppressed, because the celebrating rabbit
// should not seem to be under fire. Only looping sounds may still end.
bool IsShotAtWinner(const Cue& cue, const GameState& state) {
    // The projectile and the entity that fires it both count. The cue must have an entity.
    const bool isShot = cue.entity->projectileComponent || cue.entity->projectileShooterComponent;
    // Once the round has ended, any result except Lose counts as a win.
    return isShot && cue.kind != Cue::Kind::EndOfLoopingSound && state.HasEnded() &&
           state.roundResult.endResult != EndResult::Lose;
}

// Compares addresses, so an entity without animations, whose pointers are null, never matches.
bool IsAnimation(const EntityComponent& component) {
    return &component == component.entity->skeletonAnimationComponent ||
           &component == component.entity->spriteAnimationComponent;
}

void SkipSpawnAnimation(const LevelEntity& entity) {
    if (entity.skeletonAnimationComponent)
        entity.skeletonAnimationComponent->SkipSpawnAnimation();
    if (entity.spriteAnimationComponent)
        entity.spriteAnimationComponent->SkipSpawnAnimation();
}

} // namespace

// The returned pointer stays valid while `_systems` grows, because the vector moves only the
// owning pointers, not the systems.
template<class System> System* LevelEnvironment::Add() {
    return static_cast<System*>(_systems.emplace_back(std::make_unique<System>(*this)).get());
}

// Members are initialized in the order of their declaration in the header, whatever the order
// here. That order also fills `_systems`, so moving a declaration changes which system comes
// first. The systems receive an environment that is still under construction, so their
// constructors must not use members that are declared later.
LevelEnvironment::LevelEnvironment()
    : toggleSystem(Add<ToggleSystem>()), projectileSystem(Add<ProjectileSystem>()),
      movementSystem(Add<MovementSystem>()), collisionSystem(Add<CollisionSystem>()), attackSystem(Add<AttackSystem>()),
      explosionSystem(Add<ExplosionSystem>()), destroySystem(Add<DestroySystem>()), followSystem(Add<FollowSystem>()),
      easingSystem(Add<EasingSystem>()), pushSystem(Add<PushSystem>()),
      moveOperationFactory(std::make_unique<MoveOperationFactory>()),
      moveLandingProjector(std::make_unique<MoveLandingProjector>(*this)) {}

// Defined here because destroying the owned objects needs their complete types, which the header
// only declares.
LevelEnvironment::~LevelEnvironment() = default;

// `gameState` must be set before this is called.
LevelDefinition& LevelEnvironment::Definition() const {
    return *gameState->levelDefinition;
}

Theme LevelEnvironment::GetTheme() const {
    return MendTheme(gameState->level->theme);
}

// The old entities leave first, so that their ids and cells are free for the new ones.
void LevelEnvironment::BuildLevel(std::vector<TileObjectPtr> tileObjects) {
    RemoveAllEntities();
    // While this is false, AddLevelEntity() doesn't record entities as added during gameplay.
    _isBuilt = false;
    _entitiesAddedDuringGameplay.clear();
    // Groups are found by ground id. An old entry would otherwise apply to new ground that has the
    // same id.
    _linkedGroundGroupByGroundId.clear();
    AddLevelEntities(std::move(tileObjects));
    _isBuilt = true;
}

void LevelEnvironment::AddLevelEntities(std::vector<TileObjectPtr> tileObjects) {
    // The sort is stable, so objects that compare as equal keep the order in which they were
    // passed.
    std::stable_sort(tileObjects.begin(), tileObjects.end(),
                     [](const TileObjectPtr& a, const TileObjectPtr& b) { return PrecedesByCoordinate(*a, *b); });
    for (const TileObjectPtr& tileObject : tileObjects) {
        // Skips objects without a type: levels are untrusted, and may name templates that aren't complete entities.
        if (tileObject->type != TileObjectType::None)
            AddLevelEntity(tileObject);
    }
}

LevelEntity* LevelEnvironment::AddLevelEntity(const TileObjectPtr& tileObject) {
    // If the pool returns null, the level stays unchanged and the caller gets null.
    LevelEntity* entity = entityPool->UnpoolEntity(tileObject, this);
    if (entity)
        AddLevelEntity(*entity);
    return entity;
}

LevelEntity* LevelEnvironment::AddLevelEntity(std::string_view entityName, Coordinate startCoordinate,
                                              const std::function<void(TileObject&)>& prepare) {
    const TileObjectPtr tileObject = LocalBuilderItemManager::GetTileObject(entityName);
    if (!tileObject)
        return nullptr;
    tileObject->startCoordinate = startCoordinate;
    // Runs after the start cell is set, so `prepare` sees the cell and may still change it.
    if (prepare)
        prepare(*tileObject);
    return AddLevelEntity(tileObject);
}

void LevelEnvironment::AddLevelEntity(LevelEntity& entity) {
    TileObject& tileObject = *entity.tileObject;
    // Ids must be unique, because `_entityByObjectId` holds one entity for each. The entity that
    // is already there keeps its id, and the newcomer gets another. The new id is drawn from the
    // generator of the round, so a replay draws the same one.
    if (EntityWithObjectId(tileObject.id)) {
        const std::string oldId = tileObject.id;
        tileObject.AssignRandomId(random, [this](std::string_view id) { return EntityWithObjectId(id) != nullptr; });
        LogError(*this,
                 "Level already contains entity with tileObject id: " + oldId + ". Replaced with " + tileObject.id);
    }

    entity.order = static_cast<uint32_t>(_entities.size());
    _entities.push_back(&entity);
    if (entity.movementComponent)
        _movers.push_back(&entity);
    // Must follow the check for duplicates, or the newcomer would replace the entity that already
    // has this id.
    _entityByObjectId[tileObject.id] = &entity;
    AddToCell(entity);
    if (_isBuilt)
        _entitiesAddedDuringGameplay.push_back(&entity);
    // UpdateAnimations() advances all rows, so any other component that was let in here would also
    // run in the builder.
    for (EntityComponent* component : entity.syncedUpdatableComponents) {
        if (!isBuildMode || IsAnimation(*component))
            AddSyncedUpdatableComponent(*component);
    }
    AddColliders(entity);

    // Comes before the listeners, so that OnEnvironmentDidAdd() finds the entity already placed.
    PlaceNewEntity(entity);
    entity.ForEach<IEnvironmentAddListener>(
        [this](IEnvironmentAddListener& listener) { listener.OnEnvironmentDidAdd(*this); });
    if (_isRestoring)
        SkipSpawnAnimation(entity);
    LogIfAsked(entity, "Added to level");
    // Raised last, when the entity is in all lists and its components have been told.
    onEntityAdded.Raise(entity);
}

// Places a new entity on its ground. Without ground, an entity that can move falls, and any other slides
// to the centre of its tile.
void LevelEnvironment::PlaceNewEntity(LevelEntity& entity) {
    // Parts, such as the paddle of a piston, stay where their owner put them, even if there is ground below.
    if (isBuildMode && entity.groundedDelegateComponent && entity.groundedDelegateComponent->groundedDelegate)
        return;
    const Vector2 position = entity.WorldCenter();
    if (entity.movementComponent)
        entity.movementComponent->SetCurrentLanding(moveLandingProjector->MoveLandingForEntity(entity, position, 0));
    if (entity.groundedComponent) {
        LevelEntity* ground = GroundEntityAtPosition(position);
        // Ground that is already destroyed takes no new entity.
        if (!DestroyComponentExtensions::IsDestroyed(ground))
            entity.groundedComponent->GroundTo(ground);
    }
    // If this succeeds, the entity has its place, and the cases without ground below don't apply.
    if (GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false))
        return;

    if (isBuildMode) {
        // Nothing falls or slides in the builder, but an entity that floats may become ground
        // itself.
        if (entity.floatableComponent && entity.floatableComponent->ShouldBecomeGround())
            entity.floatableComponent->BecomeGround();
    } else if (entity.movementComponent)
        OffGround::HandleOffGroundInteraction(entity);
    else if (entity.easingComponent && !entity.easingComponent->preventEaseOnAdd)
        EasingComponentExtensions::QueueEaseIntoNearestCoordinate(entity);
}

void LevelEnvironment::RemoveEntity(LevelEntity& entity) {
    // Makes repeated removal harmless, for example when a listener has already removed an entity
    // that is still in a list being worked through.
    if (entity.environment != this || !entity.Owner().IsActive())
        return;
    // Must come before pooling, because it still reads the components and the tile object.
    RemoveEntityWithoutDestroy(entity);
    entityPool->PoolEntity(entity);
}

void LevelEnvironment::RemoveEntityWithoutDestroy(LevelEntity& entity) {
    LogIfAsked(entity, "Removing from level");
    onEntityRemoved.Raise(entity);
    for (EntityComponent* component : entity.components) {
        // The list may contain components that belong to another owner. They aren't leaving, so
        // they aren't told.
        if (&component->Owner() != &entity.Owner())
            continue;
        if (auto* listener = ComponentCast<IEnvironmentRemoveListener>(*component))
            listener->OnEnvironmentWillRemove(*this);
    }
    // The flag saves a pass over all entities for those that were never linked.
    if (entity.hasBeenLinked) {
        for (const LevelEntity* other : _entities) {
            if (other->linkableComponent)
                other->linkableComponent->UnlinkEntity(entity);
        }
    }
    attackSystem->RemoveTarget(entity);
    if (entity.groundedComponent)
        entity.groundedComponent->UngroundFrom(entity.groundedComponent->groundEntityToCenterTo);
    // Comes last, so that everything above can still find the entity by id and cell.
    Unregister(entity);
}

void LevelEnvironment::RemoveEntitiesAfterTick() {
    // Takes the list away before working through it. Removals that are queued meanwhile go into
    // the new, empty list and wait for the next call.
    for (const LivingEntity& entity : std::exchange(_removedAfterTick, {})) {
        if (LevelEntity* living = entity.Get())
            RemoveEntity(*living);
    }
}

void LevelEnvironment::RemoveEntities(const Entities& entities) {
    // Works on a reversed copy, because each removal changes the lists of the level, and
    // `entities` may be one of them. A, B, C are removed as C, B, A.
    for (LevelEntity* entity : Entities(entities.rbegin(), entities.rend()))
        RemoveEntity(*entity);
}

void LevelEnvironment::RemoveAllEntities(const Entities& exceptObjects) {
    Entities removed = _entities;
    std::erase_if(removed, [&exceptObjects](LevelEntity* entity) {
        return std::ranges::find(exceptObjects, entity) != exceptObjects.end();
    });
    RemoveEntities(removed);
}

void LevelEnvironment::RemoveEntitiesAddedDuringGameplay() {
    // The list needs no clearing, because Unregister() erases each entity from it.
    RemoveEntities(_entitiesAddedDuringGameplay);
}

void LevelEnvironment::Unregister(LevelEntity& entity) {
    // Finds the cell through the tile object, so the start coordinate must be the one under which
    // the entity was filed.
    RemoveFromCell(entity);
    ListExtensions::EraseLast(_entities, &entity);
    ListExtensions::EraseLast(_movers, &entity);
    // The id must not have changed since the entity was added, or its entry would stay behind.
    _entityByObjectId.erase(entity.Id());
    ListExtensions::EraseLast(_entitiesAddedDuringGameplay, &entity);
    for (EntityComponent* component : entity.syncedUpdatableComponents)
        RemoveSyncedUpdatableComponent(*component);
    RemoveColliders(entity);
    if (localPlayer == &entity)
        localPlayer = nullptr;
}

void LevelEnvironment::UpdateStartCoordinate(LevelEntity& entity, Coordinate startCoordinate) {
    // The entity must leave its old cell before the coordinate changes, because the coordinate is
    // the key to that cell.
    RemoveFromCell(entity);
    entity.tileObject->startCoordinate = startCoordinate;
    AddToCell(entity);
    // The rank depends on the start cell, so a ranked entity has to be sorted in again. One that
    // is still waiting for a rank isn't listed twice.
    if (ListExtensions::EraseLast(_entitiesByRank, &entity))
        _entitiesWithoutRank.push_back(&entity);
}

void LevelEnvironment::AddToCell(LevelEntity& entity) {
    _entitiesByStartCoordinate[entity.tileObject->startCoordinate].push_back(&entity);
}

void LevelEnvironment::RemoveFromCell(LevelEntity& entity) {
    const auto cell = _entitiesByStartCoordinate.find(entity.tileObject->startCoordinate);
    if (cell != _entitiesByStartCoordinate.end())
        std::erase(cell->second, &entity);
}

void LevelEnvironment::TrackLinkedGroundGroup(const LinkedGroundGroup& group) {
    // All ids of a group share one copy: three ids give three entries for one group. If two groups
    // name the same ground, the later one wins.
    const auto shared = std::make_shared<const LinkedGroundGroup>(group);
    for (const std::string& id : group.groundObjectIds)
        _linkedGroundGroupByGroundId[id] = shared;
}

// New colliders are last in the order until RankNewColliders() sorts them.
void LevelEnvironment::AddColliders(LevelEntity& entity) {
    // Continues the numbering. After ranks 0 to 4, an entity with two colliders gets 5 and 6.
    for (ColliderComponent* collider : entity.colliders)
        collider->AddTo(overlapWorld, _nextColliderRank++);
    _entitiesWithoutRank.push_back(&entity);
}

void LevelEnvironment::RemoveColliders(LevelEntity& entity) {
    for (ColliderComponent* collider : entity.colliders)
        collider->RemoveFromWorld();
    // An entity is in only one of the two lists, so the second is searched only if the first
    // doesn't have it.
    if (!ListExtensions::EraseLast(_entitiesWithoutRank, &entity))
        ListExtensions::EraseLast(_entitiesByRank, &entity);
}

void LevelEnvironment::RankNewColliders() {
    if (_entitiesWithoutRank.empty())
        return;
    for (LevelEntity* entity : _entitiesWithoutRank) {
        // The binary search relies on `_entitiesByRank` being sorted, which is why
        // UpdateStartCoordinate() takes out moved entities. A newcomer goes behind those that
        // compare as equal.
        const auto place =
            std::upper_bound(_entitiesByRank.begin(), _entitiesByRank.end(), entity,
                             [](const LevelEntity* a, const LevelEntity* b) { return PrecedesByCoordinate(*a, *b); });
        _entitiesByRank.insert(place, entity);
    }
    _entitiesWithoutRank.clear();

    // Numbers all colliders again from 0. If A has two and B has one, they have ranks 0, 1 and 2.
    // A new entity with one collider between them gets 2, and B moves to 3.
    _nextColliderRank = 0;
    for (const LevelEntity* entity : _entitiesByRank) {
        for (const ColliderComponent* collider : entity->colliders)
            overlapWorld.SetRank(collider->Id(), _nextColliderRank++);
    }
}

void LevelEnvironment::RestoreLevelEntities(std::vector<TileObjectPtr> tileObjects) {
    // While this is set, AddLevelEntity() skips spawn animations and RaiseCue() drops one-time
    // cues.
    _isRestoring = true;
    AddLevelEntities(std::move(tileObjects));
    _isRestoring = false;
}

// Updates all rows. In the builder, they contain only animation components.
void LevelEnvironment::UpdateAnimations() {
    // Two time-scaled ticks are one gameplay tick at normal speed.
    for (UpdateRow& row : _rows)
        Advance(row, 2, false);
    _soundsOfStep.clear();
}

void LevelEnvironment::RaiseCue(const Cue& cue) {
    // Looping sounds describe a lasting state, so they must start even for restored entities.
    const bool isEvent = cue.kind != Cue::Kind::LoopingSound && cue.kind != Cue::Kind::EndOfLoopingSound;
    if ((_isRestoring && isEvent) || IsShotAtWinner(cue, *gameState))
        return;
    if (isBuildMode && cue.kind == Cue::Kind::Sound) {
        if (std::ranges::find(_soundsOfStep, cue.name) != _soundsOfStep.end())
            return;
        // Stores a copy of the name, which stays valid after the cue is gone.
        _soundsOfStep.emplace_back(cue.name);
    }
    onCue.Raise(cue);
}

} // namespace warren
