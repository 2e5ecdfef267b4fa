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

// An object of a running level. What it can do is up to the components beside it, which it finds once, at its creation.
//
// Its life: unpooled and active -> added to the environment -> ticks -> removed -> pooled. Others may go on pointing to
// it after it was pooled; whoever must notice that it has begun another life keeps `life` too.
class LevelEntity final : public EntityComponent,
                          public ComponentSlots,
                          public ISyncedUpdatable,
                          public IEnvironmentSpawnListener {
public:
    // The name of its kind: of its template, its catalogue item and its pool.
    std::string entityName;

    // What its kind is, from the catalogue.
    TileObjectKind kind;

    // Whether switches that start and stop its movement leave its rotation alone.
    bool ignoreToggleRotation = false;

    // While it lives. A level that is played works on copies of its tile objects.
    TileObjectPtr tileObject;
    LevelEnvironment* environment = nullptr;

    // Counts its lives, from 1.
    uint32_t life = 0;
    bool isPooling = false;

    // Kept by UpdateIsMoving.
    bool isMoving = false;

    // Somebody has been linked to it in this life.
    bool hasBeenLinked = false;

    // Its place among the entities of the level at the last set-up.
    uint32_t order = 0;

    // All of them, child objects included, in the order of the hierarchy; the poolable ones by priority.
    std::vector<EntityComponent*> components;
    std::vector<EntityComponent*> poolableComponents;
    std::vector<EntityComponent*> syncedUpdatableComponents;
    std::vector<ColliderComponent*> colliders;

    static const Record<LevelEntity>& Settings();

    void OnCreate() override;
    void OnUnpooled() override;

    bool IsInEnvironment() const { return environment != nullptr; }
    const std::string& Id() const;

    // Empty for an entity that is not in a level.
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

    // Rounded to 3 decimals.
    float DistanceTo(Vector2 position) const;
    float DistanceTo(const LevelEntity& other) const { return DistanceTo(other.WorldCenter()); }
    Direction DirectionTowards(Vector2 position) const;
    Direction DirectionTowards(const LevelEntity& other) const { return DirectionTowards(other.WorldCenter()); }

    Direction MovingDirection() const;
    bool IsMovingTowards(const LevelEntity& other) const;
    bool IsMovingTowards(Vector2 position) const;
    bool IsMovingAwayFrom(const LevelEntity& other) const;
    void UpdateIsMoving();

    // Odd but meant: an object that moves to and fro begins off exactly when its movement does not `startsOff`.
    bool BeginsInOffState() const;
    bool StartsOn() const { return !BeginsInOffState(); }
    Direction StartDirection() const { return tileObject->StartDirection(); }

    // Everything but solid ground that stands still and hangs on no switch.
    bool ShouldResetOnEnvironmentReset() const;

    void SetVulnerable(bool isVulnerable);
    // Onto the ground that begins there, which must exist.
    void Reposition(Coordinate coordinate);
    // Starts what moves to and fro or turns, or stops it.
    void ToggleScriptedMovement();
    // Starts it, unless it begins off.
    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;

    // Keeps the entity seated on moving ground.
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool ShouldStopUpdates() override;
    bool IsIdle() const override { return IsSeated(); }

    int32_t StateHash() const;
    std::string StateDescription() const;

    // Calls visit(Contract&) for every component that keeps the contract.
    template<class Contract, class Visit> void ForEach(Visit visit) const {
        for (EntityComponent* component : components) {
            if (auto* found = ComponentCast<Contract>(*component))
                visit(*found);
        }
    }

private:
    bool IsSeated() const;
};

// By start row, column and layer, then by id: no two entities of a level are equal.
bool PrecedesByCoordinate(const LevelEntity& a, const LevelEntity& b);

using LevelEntityEvent = Event<LevelEntity&>;

// Of the destroyer, which may be missing, and the destroyed.
using LevelEntityEvent2 = Event<LevelEntity*, LevelEntity&>;

} // namespace warren
