#pragma once

#include "level/MaterialType.h"

#include <string_view>

namespace warren {

// Particles and sound for the collision of two materials. Either may be empty.
struct MaterialCollision {
    std::string_view particles;
    std::string_view sound;
};

// The order of the materials doesn't matter.
MaterialCollision MaterialCollisionOf(MaterialType a, MaterialType b);

} // namespace warren
