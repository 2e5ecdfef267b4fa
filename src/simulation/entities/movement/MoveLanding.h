#pragma once

#include "engine/Vector.h"
#include "simulation/entities/LivingEntity.h"

#include <string>

namespace warren {

// Where a step ends. Without a ground it ends off the ground: there was none, or it has gone since.
struct MoveLanding {
    Vector2 position;
    LivingEntity ground;

    LevelEntity* Ground() const { return ground.Get(); }
    std::string Description() const;
};

} // namespace warren
