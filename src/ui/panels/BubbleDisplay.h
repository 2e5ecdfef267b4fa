#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

// A bubble with a word in it, over a button or a level, that fades in and out. Below a control it says what that is
// for, as long as the pointer or the keys are on it.
class BubbleDisplay final : public Component {
public:
    void Display();
    void Dismiss();
    // Long enough to read it, for whoever has no pointer to ask with.
    void DisplayBriefly();

    void OnCreate() override;
    void Update() override;

private:
    void FadeTo(float alpha, EaseFunction function);

    FloatEaser _alpha{1, 1, 0, EaseFunction::Linear};
    Subscription _control;
};

} // namespace warren
