#include "presentation/SpentShotComponent.h"

#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/ProjectileComponent.h"

#include <algorithm>

namespace warren {

namespace {

float TilesPastLand(Vector2 place, const CoordinateBounds& land) {
    const Vector2 min = land.min.ToVector2();
    const Vector2 max = land.max.ToVector2();
    return std::max({min.x - place.x, place.x - max.x, min.y - place.y, place.y - max.y, 0.f});
}

} // namespace

// Fades shots that have flown past the land, unless the rabbit has left the land, too, for example with a potion.
void SpentShotComponent::Animate(float) {
    if (Entity().projectileComponent->direction == Direction::None) // a shot without a direction stands still
        return;
    constexpr float Begin = 0.3f;
    constexpr float End = 1.5f;
    const LevelEnvironment& level = view->level->Environment();
    const CoordinateBounds& land = level.Definition().Bounds();
    const bool isSpent = !level.localPlayer || TilesPastLand(level.localPlayer->WorldCenter(), land) == 0;
    const float past = isSpent ? TilesPastLand(view->Center(), land) : 0;
    view->tint.a = std::clamp((End - past) / (End - Begin), 0.f, 1.f);
}

} // namespace warren
