#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// A tree sways when something bounces off it, and drops leaves; a house with a bell rings.
class TreeCollisionComponent final : public CollisionComponent {
public:
    bool ignoreRecoilAnimation = false;
    bool dropsLeaves = true;

    static const Record<TreeCollisionComponent>& Settings();

    void WillCauseMovementReversal(LevelEntity& other) override;
    void DisplayCollisionParticles(const LevelEntity& other) const override;

private:
    void Sway(Direction direction);
};

} // namespace warren
