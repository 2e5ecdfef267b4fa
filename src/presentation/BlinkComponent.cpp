/*
 * Counts down to a blink, then lets the same counter run on below zero, where its negated value is
 * the position in the eye-closing animation.
 */
#include "presentation/BlinkComponent.h"

#include "core/SharedRandom.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/CharacterComponent.h"

namespace warren {

void BlinkComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void BlinkComponent::OnShow() {
    Wait();
}

void BlinkComponent::Wait() {
    _untilBlink = static_cast<float>(2 + SharedRandom::Generator().Next(3));
}

void BlinkComponent::Animate(float seconds) {
    _untilBlink -= seconds;
    if (_untilBlink > 0)
        return;
    Rig* rig = _figure->ActiveRig();
    const RigAnimation* blink = rig ? _figure->FindAnimation("close_eyes") : nullptr;
    // Any status of the character, like a missing or finished animation, starts a new wait, so a
    // blink is dropped or cut short instead of postponed.
    if (!blink || -_untilBlink >= blink->duration ||
        Entity().characterComponent->status != CharacterComponent::Status::None)
        Wait();
    else
        rig->Apply(*blink, -_untilBlink);
}

} // namespace warren
