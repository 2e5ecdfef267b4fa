#pragma once

#include "engine/Vector.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

class EntityView;
class LevelView;

// The position of something that isn't an entity. It is fixed in the world, or moves along with a ground.
class PlaceOnGround {
public:
    PlaceOnGround() = default;
    // `ground` may be null.
    PlaceOnGround(Vector2 position, LevelEntity* ground);

    // If the ground is gone, returns the last position.
    Vector2 Position(const LevelView& levelView);

    // Null if there is no ground, or if it isn't shown.
    const EntityView* GroundView(const LevelView& levelView) const;
    const LevelEntity* Ground() const { return _ground.Get(); }
    bool HasLostGround() const { return _isOnGround && !_ground; }

private:
    LivingEntity _ground;
    bool _isOnGround = false;
    Vector2 _offset; // from the centre of the ground
    Vector2 _position;
};

} // namespace warren
