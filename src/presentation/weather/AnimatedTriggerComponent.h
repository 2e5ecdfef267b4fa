#pragma once

#include "engine/RecordFwd.h"
#include "presentation/ViewComponent.h"
#include "presentation/weather/TriggerAnimation.h"

#include <string>

namespace warren {

class FigureComponent;
class SpriteAnimationDisplay;

// Plays an animation of a figure when a movable entity begins to touch it, and another when the contact ends. Must come
// after the FigureComponent.
class AnimatedTriggerComponent final : public ViewComponent {
public:
    std::string triggerEnterAnimationName = "enter";
    std::string triggerExitAnimationName = "exit";

    static const Record<AnimatedTriggerComponent>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;

private:
    FigureComponent* _figure = nullptr;
    TriggerAnimation _animation;
};

// Like AnimatedTriggerComponent, but for sprite animations. Must come after the SpriteAnimationDisplay. An empty name
// plays nothing.
class SpriteAnimatorTriggerComponent final : public ViewComponent {
public:
    std::string triggerEnterAnimationName;
    std::string triggerExitAnimationName;

    static const Record<SpriteAnimatorTriggerComponent>& Settings();

    void OnCreate() override;
    void OnShow() override { _isTouched = false; }
    void Animate(float seconds) override;

private:
    SpriteAnimationDisplay* _display = nullptr;
    bool _isTouched = false;
};

} // namespace warren
