#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "level/TileLayer.h"
#include "level/TileObjectKind.h"
#include "simulation/entities/EntityComponent.h"

#include <vector>

namespace warren {

// Ground that others can stand on: a tile, or a floating object that has come to rest. Keeps a list of the entities on
// it. Only GroundedComponent changes that list, so that both sides always agree.
class GroundComponent : public EntityComponent {
public:
    // False for objects that become ground only when they float.
    bool isGround = true;
    bool isSlippery = false;
    bool displaysGrassParticlesOnRun = false;
    Vector2 groundedEntityDisplayOffset; // entities on this ground are drawn this far from their position, in tiles

    Event<> onBecomeGround;

    static const Record<GroundComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // In the order in which they arrived. Copy the list before entities come or go.
    const std::vector<LevelEntity*>& GroundedEntities() const { return _groundedEntities; }

    // Returns the first entity on this ground that passes the test, or null.
    template<class Test> LevelEntity* GetGroundedEntityPassingTest(const Test& test) const {
        for (LevelEntity* grounded : _groundedEntities) {
            if (test(*grounded))
                return grounded;
        }
        return nullptr;
    }
    LevelEntity* GroundedObstacleOfType(ObstacleType type) const;
    bool IsGroundForObstacle(ObstacleType type) const { return GroundedObstacleOfType(type) != nullptr; }
    // Whether an entity that can't take steps stands on this ground.
    bool HasStaticGroundedEntity() const;
    LevelEntity* EntityInLayer(TileLayer layer) const;
    LevelEntity* BottomLayerEntity() const { return EntityInLayer(TileLayer::Bottom); }

    // Whether the object is moving off the ground and will float, so that it becomes ground.
    bool WillBeGround() const;
    void BecomeGround();

    // Call this when the ground is destroyed. All entities on it lose their ground.
    void OnDidDestroy();

private:
    friend class GroundedComponent;
    void GroundEntity(LevelEntity& other);
    void UngroundEntity(LevelEntity& other);

    std::vector<LevelEntity*> _groundedEntities;
    bool _defaultIsGround = true;
    bool _defaultIsSlippery = false;
};

// All functions accept null.
namespace GroundComponentExtensions {

// Returns GroundType::None for floating objects, even if other entities can stand on them.
GroundType GetGroundType(const LevelEntity* entity);

// IsGroundObject() tells whether the catalogue defines the entity as ground, IsGround() whether others can stand on it
// now.
bool IsGroundObject(const LevelEntity* entity);
bool IsGround(const LevelEntity* entity);
bool ContainsHole(const LevelEntity* ground);
bool ContainsStickyEntity(const LevelEntity* ground);
LevelEntity* GetGroundedStickyEntity(const LevelEntity* ground);
bool ContainsPortal(const LevelEntity* ground); // false if the portal is closed
bool ContainsActiveIcePit(const LevelEntity* ground);
bool IsMusicTile(const LevelEntity* entity);

} // namespace GroundComponentExtensions

} // namespace warren
