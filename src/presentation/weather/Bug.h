#pragma once

#include "engine/rig/Rig.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

class LevelView;

// An insect that crawls about on one piece of ground, until somebody steps on it.
class Bug {
public:
    static constexpr const char* DeathClip = "bug_squash";

    float movementSpeed = 0.05f; // tiles a second

    Bug(const RigData& rig, LevelEntity& ground);

    // False when it has been squashed for a while, or its ground is gone.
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
