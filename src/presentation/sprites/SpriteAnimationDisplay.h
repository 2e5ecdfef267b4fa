#pragma once

#include "presentation/ViewComponent.h"
#include "presentation/sprites/SpriteAnimator.h"

namespace warren {

// Draws an entity with the sprite animation that its SpriteAnimationComponent plays, or with an idle animation.
class SpriteAnimationDisplay final : public ViewComponent {
public:
    const SpriteAnimator& Animator() const { return _animator; }
    void PlayOnce(std::string_view name) { _animator.SetAnimation(name, false); }
    void SetSkin(std::string_view skinName) { _animator.SetSkin(skinName); }

    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    void Idle();

    SpriteAnimator _animator;
    std::string _playing;
    int _startTick = 0;
};

} // namespace warren
