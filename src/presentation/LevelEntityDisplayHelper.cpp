/*
 * Turns requests for a display into calls of the level view, with a fixed name for each kind of
 * display. Nothing is stored here: what an entity shows at present is looked up in the level view
 * when it matters.
 */
#include "presentation/LevelEntityDisplayHelper.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/sprites/SpriteDisplayComponent.h"
#include "simulation/entities/LevelEntity.h"

namespace warren::LevelEntityDisplayHelper {

EntityView& AttachSkeletonDisplay(LevelView& levelView, const LevelEntity& entity) {
    return levelView.Show(entity, "figure");
}

EntityView& AttachDirectionalSkeletonDisplay(LevelView& levelView, const LevelEntity& entity) {
    return AttachSkeletonDisplay(levelView, entity);
}

EntityView& AttachSpriteDisplay(LevelView& levelView, const LevelEntity& entity, bool replace) {
    EntityView* shown = levelView.FindView(entity);
    const bool hasSprite = shown && shown->Owner().GetComponent<SpriteDisplayComponent>();
    // An entity that has no view yet, or one of another kind, gets a new display even if `replace`
    // is false. `shown` can't be null where it is dereferenced, because `hasSprite` implies it.
    return hasSprite && !replace ? *shown : levelView.Show(entity, "sprite_display");
}

EntityView& AttachSpriteAnimationDisplay(LevelView& levelView, const LevelEntity& entity) {
    return levelView.Show(entity, "sprite_animation_display");
}

TileLayer DestroyDisplay(LevelView& levelView, const LevelEntity& entity) {
    levelView.Hide(entity);
    // The layer comes from the entity's tile object and not from its view, so it can still be read
    // after hiding. Without a tile object, it is the middle layer.
    return entity.tileObject ? entity.tileObject->layer : TileLayer::Middle;
}

void UpdateDisplaySkeletonData(const LevelView& levelView, const LevelEntity& entity) {
    // An entity without a view is treated like one without a figure.
    const EntityView* shown = levelView.FindView(entity);
    if (auto* figure = shown ? shown->Owner().GetComponent<FigureComponent>() : nullptr)
        figure->UpdateSkeletonData();
}

} // namespace warren::LevelEntityDisplayHelper
