#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

// A speech bubble with a short text that fades in and out, over a button or a level. As the child of a control, it
// explains the control while that is hovered or selected.
class BubbleDisplay final : public Component {
public:
    void Display();
    void Dismiss();
    // Shows the bubble for a few seconds, for players who can't hover.
    void DisplayBriefly();

    void OnCreate() override;
    void Update() override;

private:
    void FadeTo(float alpha, EaseFunction function);

    FloatEaser _alpha{1, 1, 0, EaseFunction::Linear};
    Subscription _control;
};

} // namespace warren
