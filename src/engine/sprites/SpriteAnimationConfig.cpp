/*
 * Finds the length of an animation's longest layer, which is 0 if there are no layers.
 */
#include "engine/sprites/SpriteAnimationConfig.h"

#include <algorithm>

namespace warren {

int SpriteAnimation::GetMaxLayerFramesCount() const {
    size_t count = 0;
    for (const auto& [layer, names] : frameSpriteNamesByLayerIndex)
        count = std::max(count, names.size());
    return static_cast<int>(count);
}

} // namespace warren
