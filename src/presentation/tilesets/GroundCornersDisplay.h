#pragma once

#include "core/Direction.h"
#include "presentation/sprites/SpriteAnimator.h"

#include <string_view>
#include <vector>

namespace warren {

// The pieces in the inner corners of a tile: flip-books of their own kind of entity, "nw_idle" and so on.
class GroundCornersDisplay {
public:
    void Show(SpriteAnimationCache& cache, std::string_view entityName, std::string_view skin,
              const std::vector<Direction8>& corners, float animationTime);

    // One for each corner that is shown.
    std::vector<SpriteAnimator> animators;
};

} // namespace warren
