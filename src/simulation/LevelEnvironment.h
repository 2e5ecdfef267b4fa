#pragma once

#include "core/Coordinate.h"
#include "engine/Event.h"
#include "engine/OverlapWorld.h"
#include "engine/Reproducible.h"
#include "engine/TextMap.h"
#include "level/LevelContent.h"
#include "level/Theme.h"
#include "simulation/ILevelEntityTracker.h"
#include "simulation/SyncedUpdateComponentOrder.h"
#include "simulation/UpdateRow.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/LivingEntity.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

class AttackSystem;
class CollisionSystem;
class DestroySystem;
class EasingSystem;
class EntityPool;
class ExplosionSystem;
class FollowSystem;
class GameState;
class LevelDefinition;
class MoveLandingProjector;
class MoveOperationFactory;
class MovementSystem;
class ProjectileSystem;
class PushSystem;
class ISyncedUpdatableSystem;
class TickCosts;
class ToggleSystem;

// The running level: holds all entities, updates them each tick, and finds them by position, cell, id or name.
//
// Lists are always in an order that depends only on the level: start cells, layers and ids.
// Otherwise replays would fail.
class LevelEnvironment final : public Component, public ILevelEntityTracker {
public:
    using EntityTest = std::function<bool(const LevelEntity&)>;

    // The only random generator that may influence a round. Never use it for anything else, or replays will fail.
    Random random{1};

    EntityPool* entityPool = nullptr;
    std::shared_ptr<GameState> gameState;

    // The rabbit that the player controls. Null if the level has none.
    LevelEntity* localPlayer = nullptr;

    // Number of the current tick: -2 while the level is being built, 0 when that is done. Entities spawn
    // until SpawnCompleteTick.
    static constexpr int PreEnvironmentTick = -2;
    static constexpr int SpawnCompleteTick = 15;
    int gameplayTick = PreEnvironmentTick;
    bool IsSetUpComplete() const { return gameplayTick >= 0; }
    bool IsSpawnComplete() const { return gameplayTick >= SpawnCompleteTick; }

    // Whether the level is open in the builder. Then no time passes, and new entities stay where they are placed.
    // `gameplayTick` stays at EditingTick, as if the spawning were over.
    static constexpr int EditingTick = 31;
    bool isBuildMode = false;

    // Number of shields in the level. If there are none, collisions needn't search for them.
    int wallShieldCount = 0;

    LevelEntityEvent onEntityAdded;
    LevelEntityEvent onEntityRemoved; // raised while the entity still has its tile object
    Event<const Cue&> onCue;

    // Arguments: the new and the old time scale.
    Event<float, float> onTimeScaleUpdated;

    OverlapWorld overlapWorld;

private:
    // Declared before the pointers below, because their initializers fill it.
    std::vector<std::unique_ptr<ISyncedUpdatableSystem>> _systems;
    template<class System> System* Add();

public:
    // Updated in this order at the end of each tick.
    ToggleSystem* const toggleSystem;
    ProjectileSystem* const projectileSystem;
    MovementSystem* const movementSystem;
    CollisionSystem* const collisionSystem;
    AttackSystem* const attackSystem;
    ExplosionSystem* const explosionSystem;
    DestroySystem* const destroySystem;
    FollowSystem* const followSystem;
    EasingSystem* const easingSystem;
    PushSystem* const pushSystem;

    const std::unique_ptr<MoveOperationFactory> moveOperationFactory;
    const std::unique_ptr<MoveLandingProjector> moveLandingProjector;

    LevelEnvironment();
    ~LevelEnvironment() override;

    LevelDefinition& Definition() const;
    Theme GetTheme() const;

    // -- Adding and removing entities

    // Lists of objects are added in the order of row, column and layer. BuildLevel() replaces the whole level. All
    // entities that are added later count as "added during gameplay".
    void BuildLevel(std::vector<TileObjectPtr> tileObjects);
    void AddLevelEntities(std::vector<TileObjectPtr> tileObjects);
    LevelEntity* AddLevelEntity(const TileObjectPtr& tileObject);
    // Creates a new object of that kind. `prepare` may change it before the entity is created.
    LevelEntity* AddLevelEntity(std::string_view entityName, Coordinate startCoordinate,
                                const std::function<void(TileObject&)>& prepare = {});
    // Adds an entity that was taken from the pool for this environment.
    void AddLevelEntity(LevelEntity& entity);

    // Does nothing if the entity has already left.
    void RemoveEntity(LevelEntity& entity);
    // The entity stays active and isn't returned to the pool.
    void RemoveEntityWithoutDestroy(LevelEntity& entity);
    // Removes the entity at the end of the tick, if it is still in the level.
    void RemoveEntityAfterTick(LevelEntity& entity) { _removedAfterTick.push_back(&entity); }
    // Removes the last entity first, because the internal lists are searched from the end.
    void RemoveEntities(const Entities& entities);
    void RemoveAllEntities(const Entities& exceptObjects = {});
    void RemoveEntitiesAddedDuringGameplay();

    void UpdateStartCoordinate(LevelEntity& entity, Coordinate startCoordinate);
    void TrackLinkedGroundGroup(const LinkedGroundGroup& group);

    // Calls tell(Contract&) for every component in the level that implements the interface, entity by entity. The calls
    // may add and remove entities.
    template<class Contract, class Function> void Tell(Function tell) {
        for (LevelEntity* entity : Entities(_entities)) {
            if (entity->environment == this)
                entity->ForEach<Contract>(tell);
        }
    }

    // -- Ticks

    // Called whenever a level is set up. Resets the systems, and sorts entities and components into
    // the order of the level.
    void BeginRound();
    void SyncedUpdate(int timeScaledTicks, bool isPreSpawn);

    // Measures how long updates take; usually null.
    TickCosts* tickCosts = nullptr;

    // Starts the updates of a component again after they have stopped. The components of a new entity get updates
    // automatically. The component must implement ISyncedUpdatable.
    void AddSyncedUpdatableComponent(EntityComponent& component);
    void RemoveSyncedUpdatableComponent(EntityComponent& component);
    bool IsSyncedUpdatableComponentTracked(EntityComponent& component) const;
    // In update order. Returns all components, or only those of exactly one class.
    std::vector<EntityComponent*> GetSyncedUpdateComponents() const;
    std::vector<EntityComponent*> GetSyncedUpdateComponents(ComponentTypeIndex type) const;

    // If true, logs each entity that is added or removed. Once the level is built, also logs each component that is
    // added or removed.
    bool logAddAndRemove = false;
    void LogSyncedUpdateComponentCounts() const;

    // If false, idle components are updated in every tick, too. That doesn't change the round, but takes more time.
    bool letsComponentsSleep = true;

    // Time-scaled ticks per gameplay tick: normally 2, but 1 in slow time.
    int SyncedDeltaTicks() const { return _syncedDeltaTicks; }
    void SetSyncedDeltaTicks(int ticks);
    float TimeScale() const { return static_cast<float>(_syncedDeltaTicks) * 0.5f; }
    bool IsPaused() const { return _isPaused; }
    void SetPaused(bool isPaused);

    // -- In the builder

    // Adds entities without spawn animations and sounds, because their objects were already in the level.
    void RestoreLevelEntities(std::vector<TileObjectPtr> tileObjects);
    // The builder calls this instead of SyncedUpdate(). Only advances animations.
    void UpdateAnimations();

    // Reports a cue to the listeners. In the builder, each sound is played only once per step,
    // however many entities make it.
    void RaiseCue(const Cue& cue);

    // Sorts new colliders into the order of the level. Call this before each step of the overlap world.
    void RankNewColliders();

    // Hash of the state of everything within three tiles of `focus`.
    int32_t StateHash(const LevelEntity& focus) const;
    std::string StateDescription() const;

    // -- Look-ups

    const Entities& AllEntities() const { return _entities; }
    // Entities with a MovementComponent.
    const Entities& Movers() const { return _movers; }
    LevelEntity* EntityWithObjectId(std::string_view id) const override;
    LevelEntity* EntityWithName(std::string_view entityName) const override;
    Entities EntitiesWithName(std::string_view entityName) const;

    const Entities& EntitiesWithStartCoordinate(Coordinate coordinate) const override;
    LevelEntity* GroundEntityAtStartCoordinate(Coordinate coordinate) const override;

    const LinkedGroundGroup* LinkedGroundGroupForGroundId(std::string_view groundId) const;
    // The movement of the object or, for linked ground, of its whole group. Null if there is none.
    const PositionalMovement* GetPositionalMovement(const TileObject& tileObject) const;

    // These functions search by the position of bodies at the last collision step, and return entities sorted by id. An
    // entity with two bodies may appear twice.
    Entities EntitiesAtPosition(Vector2 position, const EntityTest& test = {}) const;
    Entities EntitiesWithinRadius(float radius, Vector2 position, const EntityTest& test = {}) const;
    // Replaces the contents of `found` instead of creating a new list. Use this in code that runs every tick.
    void FindEntitiesWithinRadius(float radius, Vector2 position, Entities& found) const;
    Entities EntitiesWithinRect(const Rect& rect, const EntityTest& test = {}) const;
    // Sorted from the start of the segment to its end.
    Entities EntitiesWithinSegment(Vector2 from, Vector2 to) const;
    LevelEntity* GroundEntityAtPosition(Vector2 position) const;
    // An entity that stands on the ground of this cell and can't move, or null.
    LevelEntity* GroundedStaticEntityAtCoordinate(Coordinate coordinate) const;

    // The owner of a collider, which must be in the overlap world.
    LevelEntity* GetEntity(ColliderId collider) const;

private:
    struct CellHash {
        size_t operator()(Coordinate cell) const {
            return std::hash<uint64_t>()(uint64_t(uint32_t(cell.x)) << 32 | uint32_t(cell.y));
        }
    };

    bool Advance(UpdateRow& row, int timeScaledTicks, bool isPreSpawn);
    void LogIfAsked(const LevelEntity& entity, std::string_view event) const;
    void LogIfAsked(const EntityComponent& component, size_t row, std::string_view event) const;
    void Unregister(LevelEntity& entity);
    void AddToCell(LevelEntity& entity);
    void RemoveFromCell(LevelEntity& entity);
    void AddColliders(LevelEntity& entity);
    void RemoveColliders(LevelEntity& entity);
    void PlaceNewEntity(LevelEntity& entity);
    void RemoveEntitiesAfterTick();
    bool ShouldIgnoreStateHash(const LevelEntity& entity) const;
    template<class Test> LevelEntity* FirstEntityAtPosition(Vector2 position, const Test& test) const;
    Entities EntitiesFromColliders(std::span<const ColliderId> colliders, const EntityTest& test) const;
    void FindEntitiesOf(std::span<const ColliderId> colliders, Entities& found) const;

    Entities _entities;
    Entities _movers;
    TextMap<LevelEntity*> _entityByObjectId;
    std::unordered_map<Coordinate, Entities, CellHash> _entitiesByStartCoordinate;
    TextMap<std::shared_ptr<const LinkedGroundGroup>> _linkedGroundGroupByGroundId;

    bool _isBuilt = false;
    Entities _entitiesAddedDuringGameplay;
    std::vector<LivingEntity> _removedAfterTick;

    std::array<UpdateRow, SyncedUpdateComponentOrder::RowCount> _rows;
    Entities _entitiesByRank; // sorted by the rank of their colliders
    Entities _entitiesWithoutRank;
    uint32_t _nextColliderRank = 0;

    bool _isRestoring = false;
    std::vector<std::string> _soundsOfStep;

    int _syncedDeltaTicks = 2;
    bool _isPaused = false;

    mutable std::vector<ColliderId> _foundColliders;
    mutable std::vector<SegmentHit> _foundHits;
};

// The cell in which the entity is now. Empty if the entity is null or in no level.
std::optional<Coordinate> NearestCoordinate(const LevelEntity* entity);

} // namespace warren
