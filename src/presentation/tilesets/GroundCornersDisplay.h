#pragma once

#include "core/Direction.h"
#include "presentation/sprites/SpriteAnimator.h"

#include <string_view>
#include <vector>

namespace warren {

// Draws a small piece in each inner corner of a tile. The pieces are sprite animations such as "nw_idle", which have an
// entity name of their own.
class GroundCornersDisplay {
public:
    void Show(SpriteAnimationCache& cache, std::string_view entityName, std::string_view skin,
              const std::vector<Direction8>& corners, float animationTime);

    // One animator for each visible corner.
    std::vector<SpriteAnimator> animators;
};

} // namespace warren
