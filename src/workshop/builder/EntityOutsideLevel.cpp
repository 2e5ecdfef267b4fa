#include "workshop/builder/EntityOutsideLevel.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

namespace warren {

EntityView& ShowOutsideLevel(LevelView& view, const LevelEntity& entity) {
    constexpr float LongerThanAnyAppearance = 60; // ticks
    if (SkeletonAnimationComponent* animations = entity.skeletonAnimationComponent)
        animations->State().Update(LongerThanAnyAppearance);
    EntityView& shown = view.Show(entity);
    if (auto* tileset = shown.Owner().GetComponent<TilesetComponent>())
        tileset->UpdateTileset(nullptr, view.Environment().entityPool->theme);
    return shown;
}

} // namespace warren
