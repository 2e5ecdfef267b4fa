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

// The running level: every entity in it, what advances each tick, and the answers to who is where.
//
// Whatever order it gives is one of the level itself: of start cells, layers and ids.
class LevelEnvironment final : public Component, public ILevelEntityTracker {
public:
    using EntityTest = std::function<bool(const LevelEntity&)>;

    // The only source of chance in a round. Nothing may draw from it but what changes the round.
    Random random{1};

    EntityPool* entityPool = nullptr;
    std::shared_ptr<GameState> gameState;

    // Null while the level has no rabbit. The one whom the player steers.
    LevelEntity* localPlayer = nullptr;

    // -2 while the level is being built, 0 when that is done; it spawns until SpawnCompleteTick.
    static constexpr int PreEnvironmentTick = -2;
    static constexpr int SpawnCompleteTick = 15;
    int gameplayTick = PreEnvironmentTick;
    bool IsSetUpComplete() const { return gameplayTick >= 0; }
    bool IsSpawnComplete() const { return gameplayTick >= SpawnCompleteTick; }

    // While somebody builds the level it only stands there: time has stopped after the spawning, and whatever is added
    // stays where it was put.
    static constexpr int EditingTick = 31;
    bool isBuildMode = false;

    // Most levels have none, and every meeting asks who is protected.
    int wallShieldCount = 0;

    LevelEntityEvent onEntityAdded;
    LevelEntityEvent onEntityRemoved; // while it still knows its tile object
    Event<const Cue&> onCue;

    // Of the new and the old time scale.
    Event<float, float> onTimeScaleUpdated;

    OverlapWorld overlapWorld;

private:
    std::vector<std::unique_ptr<ISyncedUpdatableSystem>>
        _systems; // made with the pointers below, so it stands before them
    template<class System> System* Add();

public:
    // In the order in which they act at the end of a tick.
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

    // -- Entities that come and go

    // By row, column and layer. A build makes the whole level; what comes later counts as added during gameplay.
    void BuildLevel(std::vector<TileObjectPtr> tileObjects);
    void AddLevelEntities(std::vector<TileObjectPtr> tileObjects);
    LevelEntity* AddLevelEntity(const TileObjectPtr& tileObject);
    // A new object of that kind; `prepare` may change it before it comes to life.
    LevelEntity* AddLevelEntity(std::string_view entityName, Coordinate startCoordinate,
                                const std::function<void(TileObject&)>& prepare = {});
    // One that was taken from the pool for this environment.
    void AddLevelEntity(LevelEntity& entity);

    // Harmless for one that has gone.
    void RemoveEntity(LevelEntity& entity);
    // It stays active and is not pooled.
    void RemoveEntityWithoutDestroy(LevelEntity& entity);
    // When the tick is over, if it still lives then.
    void RemoveEntityAfterTick(LevelEntity& entity) { _removedAfterTick.push_back(&entity); }
    // The last first: those before it need not be moved up then, nor looked through.
    void RemoveEntities(const Entities& entities);
    void RemoveAllEntities(const Entities& exceptObjects = {});
    void RemoveEntitiesAddedDuringGameplay();

    void UpdateStartCoordinate(LevelEntity& entity, Coordinate startCoordinate);
    void TrackLinkedGroundGroup(const LinkedGroundGroup& group);

    // Calls tell(Contract&) for everything in the level that keeps the contract, entity by entity. Entities may come
    // and go meanwhile.
    template<class Contract, class Function> void Tell(Function tell) {
        for (LevelEntity* entity : Entities(_entities)) {
            if (entity->environment == this)
                entity->ForEach<Contract>(tell);
        }
    }

    // -- Ticks

    // At every set-up: resets the systems and brings entities, components and colliders into the order of the level.
    void BeginRound();
    void SyncedUpdate(int timeScaledTicks, bool isPreSpawn);

    // Null, or who measures the ticks.
    TickCosts* tickCosts = nullptr;

    // For components that are ISyncedUpdatable. An entity's are added with it; one that has stopped its updates can
    // come back.
    void AddSyncedUpdatableComponent(EntityComponent& component);
    void RemoveSyncedUpdatableComponent(EntityComponent& component);
    bool IsSyncedUpdatableComponentTracked(EntityComponent& component) const;
    // In the order of their updates; all of them, or those of one exact class.
    std::vector<EntityComponent*> GetSyncedUpdateComponents() const;
    std::vector<EntityComponent*> GetSyncedUpdateComponents(ComponentTypeIndex type) const;

    // Tells the log who comes and goes, and which of his components with him once the level is built.
    bool logAddAndRemove = false;
    void LogSyncedUpdateComponentCounts() const;

    // Off, every component is asked in every tick: the round is the same, only slower.
    bool letsComponentsSleep = true;

    // Time-scaled ticks in a gameplay tick: 2, or 1 in slow time.
    int SyncedDeltaTicks() const { return _syncedDeltaTicks; }
    void SetSyncedDeltaTicks(int ticks);
    float TimeScale() const { return static_cast<float>(_syncedDeltaTicks) * 0.5f; }
    bool IsPaused() const { return _isPaused; }
    void SetPaused(bool isPaused);

    // -- While it is edited

    // Entities for objects that have been there before: they don't spawn, and nothing is heard of them.
    void RestoreLevelEntities(std::vector<TileObjectPtr> tileObjects);
    // Instead of a tick: figures breathe, nothing else happens.
    void UpdateAnimations();

    // What Cues tell. Of a level that is edited each sound is heard once in a step, however many things make it.
    void RaiseCue(const Cue& cue);

    // Gives the colliders that have come their place in the order of the level; before each step of the overlap world.
    void RankNewColliders();

    // Of the three tiles around the entity.
    int32_t StateHash(const LevelEntity& focus) const;
    std::string StateDescription() const;

    // -- Look-ups

    const Entities& AllEntities() const { return _entities; }
    // Those that can take steps.
    const Entities& Movers() const { return _movers; }
    LevelEntity* EntityWithObjectId(std::string_view id) const override;
    LevelEntity* EntityWithName(std::string_view entityName) const override;
    Entities EntitiesWithName(std::string_view entityName) const;

    const Entities& EntitiesWithStartCoordinate(Coordinate coordinate) const override;
    LevelEntity* GroundEntityAtStartCoordinate(Coordinate coordinate) const override;

    const LinkedGroundGroup* LinkedGroundGroupForGroundId(std::string_view groundId) const;
    // The movement that drives the object, which may be that of its group; null when it has none.
    const PositionalMovement* GetPositionalMovement(const TileObject& tileObject) const;

    // By the place of their bodies, as of the last collision step and in the order of their ids. An entity with two
    // bodies may appear twice.
    Entities EntitiesAtPosition(Vector2 position, const EntityTest& test = {}) const;
    Entities EntitiesWithinRadius(float radius, Vector2 position, const EntityTest& test = {}) const;
    // For what runs every tick: takes the place of what is in `found`.
    void FindEntitiesWithinRadius(float radius, Vector2 position, Entities& found) const;
    Entities EntitiesWithinRect(const Rect& rect, const EntityTest& test = {}) const;
    // From the start of the segment to its end.
    Entities EntitiesWithinSegment(Vector2 from, Vector2 to) const;
    LevelEntity* GroundEntityAtPosition(Vector2 position) const;
    // What stands there and can't move.
    LevelEntity* GroundedStaticEntityAtCoordinate(Coordinate coordinate) const;

    // Of a collider that is in the overlap world.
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
    void SettleIntoLevel(LevelEntity& entity);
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
    Entities _entitiesByRank; // of their colliders
    Entities _entitiesWithoutRank;
    uint32_t _nextColliderRank = 0;

    bool _isRestoring = false;
    std::vector<std::string> _soundsOfStep;

    int _syncedDeltaTicks = 2;
    bool _isPaused = false;

    mutable std::vector<ColliderId> _foundColliders;
    mutable std::vector<SegmentHit> _foundHits;
};

// Where an entity is on the grid now; none for one that is in no level.
std::optional<Coordinate> NearestCoordinate(const LevelEntity* entity);

} // namespace warren
