#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

#include <string>

namespace warren {

// When an entity bounces off a tree, the tree sways and loses leaves. Houses use this, too, to ring their bell.
class TreeCollisionComponent final : public CollisionComponent {
public:
    bool ignoreRecoilAnimation = false;
    std::string particles = "CollisionTreeParticles"; // shown when an entity bounces off

    static const Record<TreeCollisionComponent>& Settings();

    void WillCauseMovementReversal(LevelEntity& other) override;
    void DisplayCollisionParticles(const LevelEntity& other) const override;

private:
    void PlayRecoilAnimation(Direction direction);
};

} // namespace warren
