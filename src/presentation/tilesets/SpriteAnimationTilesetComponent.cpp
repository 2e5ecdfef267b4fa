/*
 * Runs one animator that has two possible sources: the animation for the open sides, chosen by
 * ShowTileset(), and the one that the entity's SpriteAnimationComponent plays. Animate() compares
 * the played name with _playing, and switches over when they differ. While _playing isn't empty,
 * ShowTileset() leaves the animator alone; OnHide() empties it, which allows the next
 * ShowTileset() to choose by open sides again.
 */
#include "presentation/tilesets/SpriteAnimationTilesetComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/tilesets/TileJoints.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"

namespace warren {

TileJoints SpriteAnimationTilesetComponent::FindJoints(const IEntityTracker* tracker) const {
    return TileJointRules::OfSameKind(*Entity().tileObject, tracker);
}

TileJoints GroundIceTilesetComponent::FindJoints(const IEntityTracker* tracker) const {
    return TileJointRules::OfGroundIce(*Entity().tileObject, tracker);
}

void SpriteAnimationTilesetComponent::ShowTileset(Theme theme) {
    // A change among the neighbours must not interrupt what the simulation plays.
    if (!_playing.empty())
        return;
    SpriteAnimationCache& cache = view->level->GetMedia().SpriteAnimations();
    const std::string_view skin = ThemeExtensions::ToAssetName(theme);
    if (_animator.entityName != Entity().entityName || _animator.skin != skin) {
        _animator = SpriteAnimator(cache, Entity().entityName);
        _animator.skin = skin;
    }
    _animator.SetAnimation(directionsString + "_idle", true);
    _corners.Show(cache, Entity().entityName + "_corners", skin, cornerDirections, 0);
}

void SpriteAnimationTilesetComponent::OnHide() {
    TilesetComponent::OnHide();
    _playing.clear();
    _corners.animators.clear();
}

void SpriteAnimationTilesetComponent::Animate(float seconds) {
    const SpriteAnimationComponent* component = Entity().spriteAnimationComponent;
    // Sets the animation only when the name changes. Setting it on every call would interfere with
    // the progress that Update() makes below.
    if (component && component->GetPlaying().name != _playing) {
        _playing = component->GetPlaying().name;
        _animator.SetAnimation(_playing, component->GetPlaying().isLooping);
        // The corner pieces belong to the joined look, so they go when another animation replaces
        // it.
        _corners.animators.clear();
    }
    _animator.Update(seconds);
    for (SpriteAnimator& animator : _corners.animators)
        animator.Update(seconds);
}

void SpriteAnimationTilesetComponent::Draw(DrawList& list) {
    _animator.Draw(list, view->Center(), StaticSortingOrder::Ground, view->color);
    for (const SpriteAnimator& animator : _corners.animators)
        animator.Draw(list, view->Center(), StaticSortingOrder::GroundOuterCorner, view->color);
}

} // namespace warren
