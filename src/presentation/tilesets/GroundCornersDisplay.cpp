/*
 * Rebuilds the animators from scratch on each call, in the order of the given corners, so that
 * animators[i] shows corners[i] and a caller can find the direction of a piece by its index.
 */
#include "presentation/tilesets/GroundCornersDisplay.h"

namespace warren {

void GroundCornersDisplay::Show(SpriteAnimationCache& cache, std::string_view entityName, std::string_view skin,
                                const std::vector<Direction8>& corners, float animationTime) {
    animators.clear();
    for (const Direction8 corner : corners) {
        SpriteAnimator& animator = animators.emplace_back(cache, entityName);
        animator.skin = skin;
        animator.SetAnimation(std::string(DirectionExtensions::ToChars(corner)) + "_idle", true, animationTime);
    }
}

} // namespace warren
