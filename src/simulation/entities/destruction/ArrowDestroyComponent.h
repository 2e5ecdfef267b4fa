#pragma once

#include "simulation/entities/destruction/ProjectileDestroyComponent.h"

namespace warren {

// An arrow isn't destroyed by the soft bodies that it kills, but flies on.
class ArrowDestroyComponent final : public ProjectileDestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
};

} // namespace warren
