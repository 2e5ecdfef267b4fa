#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

#include <string>

namespace warren {

// A tree sways when something bounces off it, and drops leaves; a house with a bell rings.
class TreeCollisionComponent final : public CollisionComponent {
public:
    bool ignoreRecoilAnimation = false;
    std::string particles = "CollisionTreeParticles"; // that fly off it

    static const Record<TreeCollisionComponent>& Settings();

    void WillCauseMovementReversal(LevelEntity& other) override;
    void DisplayCollisionParticles(const LevelEntity& other) const override;

private:
    void PlayRecoilAnimation(Direction direction);
};

} // namespace warren
