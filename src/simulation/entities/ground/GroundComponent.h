#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "level/TileLayer.h"
#include "level/TileObjectKind.h"
#include "simulation/entities/EntityComponent.h"

#include <vector>

namespace warren {

// What others stand on: a tile of ground, or something that floats once it has come to rest. It knows who stands on it;
// the two sides are only ever changed together, by GroundedComponent.
class GroundComponent : public EntityComponent {
public:
    // False for what only becomes ground when it floats.
    bool isGround = true;
    bool isSlippery = false;
    bool displaysGrassParticlesOnRun = false;
    Vector2 groundedEntityDisplayOffset; // of who stands here, in tiles; only seen

    Event<> onBecomeGround;

    static const Record<GroundComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // In the order in which they came. Must be copied before entities come or go.
    const std::vector<LevelEntity*>& GroundedEntities() const { return _groundedEntities; }

    // The first one that passes; null when none does.
    template<class Test> LevelEntity* GetGroundedEntityPassingTest(const Test& test) const {
        for (LevelEntity* grounded : _groundedEntities) {
            if (test(*grounded))
                return grounded;
        }
        return nullptr;
    }
    LevelEntity* GroundedObstacleOfType(ObstacleType type) const;
    bool IsGroundForObstacle(ObstacleType type) const { return GroundedObstacleOfType(type) != nullptr; }
    // Whether somebody stands here who can't take a step.
    bool HasStaticGroundedEntity() const;
    LevelEntity* EntityInLayer(TileLayer layer) const;
    LevelEntity* BottomLayerEntity() const { return EntityInLayer(TileLayer::Bottom); }

    // It floats off and will be ground where it comes to rest.
    bool WillBeGround() const;
    void BecomeGround();

    // Whoever stands here loses the ground.
    void OnDidDestroy();

private:
    friend class GroundedComponent;
    void GroundEntity(LevelEntity& other);
    void UngroundEntity(LevelEntity& other);

    std::vector<LevelEntity*> _groundedEntities;
    bool _defaultIsGround = true;
    bool _defaultIsSlippery = false;
};

// All bear null.
namespace GroundComponentExtensions {

// None for what only floats.
GroundType GetGroundType(const LevelEntity* entity);

// A tile of ground by its kind, whether it acts as ground now or not.
bool IsGroundObject(const LevelEntity* entity);
bool IsGround(const LevelEntity* entity);
bool ContainsHole(const LevelEntity* ground);
bool ContainsStickyEntity(const LevelEntity* ground);
LevelEntity* GetGroundedStickyEntity(const LevelEntity* ground);
bool ContainsPortal(const LevelEntity* ground); // that is open
bool ContainsActiveIcePit(const LevelEntity* ground);
bool IsMusicTile(const LevelEntity* entity);

} // namespace GroundComponentExtensions

} // namespace warren
