#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// While something travels through a hole, everything else bounces off it.
class HoleCollisionComponent final : public CollisionComponent {
public:
    // The hole lets everything in at any time.
    bool disableLocking = false;

    static const Record<HoleCollisionComponent>& Settings();

    bool IsCompatibleForRecoil(const LevelEntity& other) const override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
};

} // namespace warren
