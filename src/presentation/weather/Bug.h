#pragma once

#include "engine/rig/Rig.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

class LevelView;

// An insect that crawls around on one ground until it is stepped on.
class Bug {
public:
    static constexpr const char* DeathClip = "bug_squash";

    float movementSpeed = 0.05f; // tiles per second

    Bug(const RigData& rig, LevelEntity& ground);

    // False if its ground has been removed, or if its death animation has ended.
    bool IsThere() const;
    bool IsDead() const { return _isDead; }
    Vector2 Position(const LevelView& levelView) const;

    void Advance(float seconds);
    void Kill();
    void Draw(DrawList& list, const LevelView& levelView);

private:
    void MoveToRandomPosition();

    Rig _rig;
    LivingEntity _ground;
    Vector2 _offset; // from the centre of the ground
    Vector2 _target;
    float _rotation = 0;
    double _animationTime = 0;
    bool _isDead = false;
};

} // namespace warren
