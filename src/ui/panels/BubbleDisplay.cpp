/*
 * Fades a bubble by easing the alpha of its element. Display and Dismiss only set the target, and
 * Update moves the alpha there frame by frame. Below a control, changes of its state call them.
 */
#include "ui/panels/BubbleDisplay.h"

#include "core/Ancestors.h"
#include "core/BehaviourExtensions.h"
#include "engine/Scene.h"
#include "ui/Control.h"
#include "ui/Element.h"

namespace warren {

void BubbleDisplay::OnCreate() {
    Control* control = Ancestors::Find<Control>(Owner().Parent());
    if (!control)
        return;
    _control = control->onStateChanged.Add([this](Control::State state) {
        if (IsDestroyed())
            return;
        if (state == Control::State::Highlighted || state == Control::State::Selected)
            Display();
        else
            Dismiss();
    });
}

void BubbleDisplay::Display() {
    // An inactive bubble may still have its old alpha, so it starts from 0; an active one
    // continues from its current alpha.
    if (!Owner().IsActive()) {
        GetComponent<Element>()->tint.a = 0;
        Owner().SetActive(true);
    }
    FadeTo(1, EaseFunction::QuadraticOut);
}

void BubbleDisplay::Dismiss() {
    // Fading out doesn't deactivate the bubble, so after this it stays active with alpha 0.
    if (IsActiveAndEnabled())
        FadeTo(0, EaseFunction::QuadraticIn);
}

void BubbleDisplay::DisplayBriefly() {
    constexpr Seconds ToRead = 4;
    Display();
    BehaviourExtensions::InSeconds(*this, ToRead, [this] { Dismiss(); });
}

// Fades from the current alpha, so that a reversed fade doesn't jump.
void BubbleDisplay::FadeTo(float alpha, EaseFunction function) {
    constexpr float Seconds = 0.2f;
    _alpha = {GetComponent<Element>()->tint.a, alpha, Seconds, function};
}

void BubbleDisplay::Update() {
    if (!_alpha.IsComplete())
        GetComponent<Element>()->tint.a = _alpha.Update(GetScene().clock.unscaledDelta);
}

} // namespace warren
