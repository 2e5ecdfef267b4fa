#pragma once

#include "engine/Vector.h"
#include "simulation/entities/LivingEntity.h"

#include <string>

namespace warren {

// Where a step ends. `ground` is null if there is no ground, or if the ground has been destroyed.
struct MoveLanding {
    Vector2 position;
    LivingEntity ground;

    LevelEntity* Ground() const { return ground.Get(); }
    std::string Description() const;
};

} // namespace warren
