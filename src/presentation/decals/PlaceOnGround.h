#pragma once

#include "engine/Vector.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

class EntityView;
class LevelView;

// Where something lies that is no entity: a point in the world, or one on a ground, with which it travels.
class PlaceOnGround {
public:
    PlaceOnGround() = default;
    // Ground may be null.
    PlaceOnGround(Vector2 position, LevelEntity* ground);

    // Where it lay last, once its ground has gone.
    Vector2 Position(const LevelView& levelView);

    // Null when it lies on none that is seen.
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
