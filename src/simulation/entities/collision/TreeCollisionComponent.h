#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// A tree sways when something bounces off it, and drops leaves.
class TreeCollisionComponent final : public CollisionComponent {
public:
    bool ignoreRecoilAnimation = false;

    static const Record<TreeCollisionComponent>& Settings();

    void WillCauseMovementReversal(LevelEntity& other) override;
    void DisplayCollisionParticles(const LevelEntity& other) const override;

private:
    void Sway(Direction direction);
};

} // namespace warren
