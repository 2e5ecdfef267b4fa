#pragma once

#include "simulation/entities/destruction/ProjectileDestroyComponent.h"

namespace warren {

// An arrow flies on through the soft bodies that it kills.
class ArrowDestroyComponent final : public ProjectileDestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
};

} // namespace warren
