#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "level/TileObject.h"
#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/EntityComponent.h"

#include <string>
#include <vector>

namespace warren {

class ColliderComponent;
class LevelEnvironment;
struct PositionalMovement;

// An object in a running level. Its components define what it can do; they are collected once, when it is created.
//
// Entities are reused: taken from the pool and activated -> added to the environment -> updated each tick -> removed ->
// returned to the pool. Use LivingEntity for pointers that must notice this.
class LevelEntity final : public EntityComponent,
                          public ComponentSlots,
                          public ISyncedUpdatable,
                          public IEnvironmentSpawnListener {
public:
    // The name of the entity's kind, which is also the name of its template, its catalogue item and its pool.
    std::string entityName;

    // The entity's type, material, layer etc., as the catalogue defines them.
    TileObjectKind kind;

    // If true, switches start and stop only the entity's movement, not its rotation.
    bool ignoreToggleRotation = false;

    // Both are null while the entity is in its pool. During play, `tileObject` is a copy
    // of the one in the level definition.
    TileObjectPtr tileObject;
    LevelEnvironment* environment = nullptr;

    // How often the entity has been taken from its pool.
    uint32_t life = 0;
    bool isPooling = false;

    // Updated by UpdateIsMoving().
    bool isMoving = false;

    // Whether another entity has been linked to this one since this one left its pool.
    bool hasBeenLinked = false;

    // Index in the level's list of entities, taken when the level was set up or when the entity was added later.
    uint32_t order = 0;

    // All components, including those on child objects, in the order of the hierarchy.
    // `poolableComponents` is sorted by PoolPriority().
    std::vector<EntityComponent*> components;
    std::vector<EntityComponent*> poolableComponents;
    std::vector<EntityComponent*> syncedUpdatableComponents;
    std::vector<ColliderComponent*> colliders;

    static const Record<LevelEntity>& Settings();

    void OnCreate() override;
    void OnUnpooled() override;

    bool IsInEnvironment() const { return environment != nullptr; }
    const std::string& Id() const;

    // The id, for log messages. Empty while the entity is in its pool.
    const std::string& Description() const { return Id(); }

    Vector2 WorldCenter() const {
        const Vector3 position = Owner().Position();
        return {position.x, position.y};
    }

    ObstacleType GetObstacleType() const {
        return kind.IsObstacle() ? static_cast<ObstacleType>(kind.subType) : ObstacleType::None;
    }
    SpecialType GetSpecialType() const {
        return kind.IsSpecial() ? static_cast<SpecialType>(kind.subType) : SpecialType::None;
    }

    // In tiles, rounded to 3 decimals.
    float DistanceTo(Vector2 position) const;
    float DistanceTo(const LevelEntity& other) const { return DistanceTo(other.WorldCenter()); }
    Direction DirectionTowards(Vector2 position) const;
    Direction DirectionTowards(const LevelEntity& other) const { return DirectionTowards(other.WorldCenter()); }

    Direction MovingDirection() const;
    bool IsMovingTowards(const LevelEntity& other) const;
    bool IsMovingTowards(Vector2 position) const;
    bool IsMovingAwayFrom(const LevelEntity& other) const;
    void UpdateIsMoving();

    // An object that moves back and forth begins switched on if its movement has `startsOff`, otherwise switched off.
    // This looks wrong, but is intended.
    bool BeginsInOffState() const;
    bool StartsOn() const { return !BeginsInOffState(); }
    Direction StartDirection() const { return tileObject->StartDirection(); }

    // Whether the entity must be recreated for the next round. False only for solid
    // ground that can't move and has no links.
    bool ShouldResetOnEnvironmentReset() const;

    void SetVulnerable(bool isVulnerable);
    // Moves the entity onto the ground that started at this cell. Such ground must exist.
    void Reposition(Coordinate coordinate);
    // Starts or stops the movement between waypoints and the rotation.
    void ToggleScriptedMovement();
    // Starts movement and rotation, unless the entity begins switched off.
    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;

    // Keeps the entity at the centre of its ground while the ground moves.
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool ShouldStopUpdates() override;
    bool IsIdle() const override { return IsCentred(); }

    int32_t StateHash() const;
    std::string StateDescription() const;

    // Calls visit(Contract&) for every component that implements the interface.
    template<class Contract, class Visit> void ForEach(Visit visit) const {
        for (EntityComponent* component : components) {
            if (auto* found = ComponentCast<Contract>(*component))
                visit(*found);
        }
    }

private:
    bool IsCentred() const;
};

// Compares start row, column and layer, then the id, so that no two entities of a level are equal.
bool PrecedesByCoordinate(const LevelEntity& a, const LevelEntity& b);

using LevelEntityEvent = Event<LevelEntity&>;

// Arguments: the destroyer, which may be null, and the destroyed entity.
using LevelEntityEvent2 = Event<LevelEntity*, LevelEntity&>;

} // namespace warren
