/*
 * Sets how far the guide's view is shifted, from the distance between it and the view of the local
 * player.
 */
#include "presentation/GuideComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/LevelEnvironment.h"

#include <algorithm>
#include <cmath>

namespace warren {

void GuideComponent::Animate(float /*seconds*/) {
    constexpr Vector2 BehindTheRabbit{0.38f, 0.24f};
    // Without a player or a view of it, the guide stays in its usual place.
    view->aside = {};
    const LevelEntity* rabbit = view->level->Environment().localPlayer;
    const EntityView* follower = rabbit ? view->level->FindView(*rabbit) : nullptr;
    if (!follower)
        return;
    const Vector2 between = follower->Center() - view->Center();
    const float distance = std::hypot(between.x, between.y); // in tiles
    // Fades evenly with the distance: the full shift at 0 tiles, (0.19, 0.12) at half a tile, and
    // none from one tile on.
    view->aside = BehindTheRabbit * std::max(1 - distance, 0.f);
}

} // namespace warren
