#pragma once

#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

// A projectile ends at whatever is solid and as high as it flies, and stops where it was hit.
class ProjectileDestroyComponent : public DestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
    void DestroyByEntity(LevelEntity& other) override;

private:
    bool IsSafeFromShooter(const LevelEntity& other) const;
};

} // namespace warren
