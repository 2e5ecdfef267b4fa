#pragma once

#include "level/MaterialType.h"

#include <string_view>

namespace warren {

// What is seen and heard when two materials meet. Either may be empty.
struct MaterialCollision {
    std::string_view particles;
    std::string_view sound;
};

// The same whichever comes first.
MaterialCollision MaterialCollisionOf(MaterialType a, MaterialType b);

} // namespace warren
