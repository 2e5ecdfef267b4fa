#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// While an entity passes through a hole, all others bounce off the hole.
class HoleCollisionComponent final : public CollisionComponent {
public:
    // If true, any number of entities can use the hole at the same time.
    bool disableLocking = false;

    static const Record<HoleCollisionComponent>& Settings();

    bool IsCompatibleForRecoil(const LevelEntity& other) const override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
};

} // namespace warren
