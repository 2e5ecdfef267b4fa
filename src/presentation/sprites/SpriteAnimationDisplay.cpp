/*
 * Keeps a SpriteAnimator in step with the entity's SpriteAnimationComponent. OnShow() starts
 * afresh with the idle animation. Animate() switches the animator when the component plays
 * something other than what was last taken over, then advances it, and Draw() shows the result at
 * the centre of the view.
 */
#include "presentation/sprites/SpriteAnimationDisplay.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"

namespace warren {

void SpriteAnimationDisplay::OnShow() {
    _animator = SpriteAnimator(view->level->GetMedia().SpriteAnimations(), Entity().entityName);
    _animator.skin = ThemeExtensions::ToAssetName(view->level->Environment().GetTheme());
    _playing.clear();
    _startTick = 0;
    Idle();
}

void SpriteAnimationDisplay::Idle() {
    const SpriteAnimationComponent* component = Entity().spriteAnimationComponent;
    _animator.SetAnimation(component ? component->IdleAnimationName() : "idle", true);
}

void SpriteAnimationDisplay::Animate(float seconds) {
    const SpriteAnimationComponent* component = Entity().spriteAnimationComponent;
    // The start tick is compared too, so that the same animation plays from its beginning when it
    // is started again in a later tick.
    if (component && (component->GetPlaying().name != _playing || component->GetPlaying().startTick != _startTick)) {
        const SpriteAnimationComponent::Playing& playing = component->GetPlaying();
        // Remembered before the animator is asked, so a missing animation causes one warning and
        // not one per frame.
        _playing = playing.name;
        _startTick = playing.startTick;
        const bool isSpawning = _playing == component->SpawnAnimationName();
        // Returns to the idle animation after "spawn". The simulation does this only for entities that are added later,
        // not for those that exist since the level was built.
        std::function<void()> idle;
        if (isSpawning && component->playIdleAnimation)
            idle = [this] { Idle(); };
        // The time scale must follow SetAnimation(), which creates a new state. For the same
        // reason, the idle animation afterwards doesn't inherit the double speed.
        if (_animator.SetAnimation(_playing, playing.isLooping, 0, std::move(idle)) && isSpawning)
            _animator.SetTimeScale(view->level->Environment().isBuildMode ? 1 : 2);
    }
    _animator.Update(seconds);
}

void SpriteAnimationDisplay::Draw(DrawList& list) {
    _animator.Draw(list, view->Center(), StaticSortingOrder::Ground, view->color);
}

} // namespace warren
