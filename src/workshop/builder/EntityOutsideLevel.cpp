/*
 * Prepares a single entity for display without a running level: it finishes the spawn animation,
 * applies the effects that act at the start, and only then creates the view.
 */
#include "workshop/builder/EntityOutsideLevel.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

EntityView& ShowOutsideLevel(LevelView& view, LevelEntity& entity) {
    constexpr float LongerThanAnyAppearance = 60; // ticks
    if (SkeletonAnimationComponent* animations = entity.skeletonAnimationComponent) {
        animations->OnSpawnComplete();
        // No ticks follow, so one update of 60 ticks carries the animation past the appearance.
        animations->State().Update(LongerThanAnyAppearance);
    }
    for (EffectComponent* effect : EffectComponentExtensions::EffectComponents(entity)) {
        if (effect && effect->affectOnStart)
            effect->AffectByEntity(entity);
    }
    EntityView& shown = view.Show(entity);
    // Not every view has a tileset; one that does takes the theme from the environment's entity
    // pool.
    if (auto* tileset = shown.Owner().GetComponent<TilesetComponent>())
        tileset->UpdateTileset(nullptr, view.Environment().entityPool->theme);
    return shown;
}

} // namespace warren
