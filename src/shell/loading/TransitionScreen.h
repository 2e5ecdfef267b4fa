#pragma once

#include "engine/Color.h"
#include "ui/ProgressBar.h"

namespace warren {

class Label;

// Hides one scene while the next is made ready, which nobody is to notice. Who has to wait for a moment sees a rabbit
// run through the shallows; only whoever waits for long gets a bar to look at and a tip to read. Made from the template
// "transition_screen".
class TransitionScreen final : public Component {
public:
    static constexpr float SecondsWithoutDetails = 2;

    ProgressBar& Bar() const { return *_bar; }
    Label& EncouragementText() const { return *_encouragementText; }

    void SetAlpha(float alpha) { AnimateAlpha(alpha, 0); }
    void AnimateAlpha(float alpha, RealSeconds duration);
    // With a full bar.
    void AnimateOut(RealSeconds duration);
    bool IsFading() const { return _alpha.tickDuration > 0 && !_alpha.IsComplete(); }
    bool IsOpaque() const { return _alpha.current >= 1; }

    void SetColor(Color color);
    void FadeToColor(Color color) { _color = color; }

    void DisplayRandomSubText();

    // At once, where waiting is to be expected.
    void ShowDetails() { _secondsSeen = SecondsWithoutDetails; }
    bool AreDetailsSeen() const { return _secondsSeen > SecondsWithoutDetails; }

    void OnCreate() override;
    void Update() override;

private:
    ProgressBar* _bar = nullptr;
    Label* _encouragementText = nullptr;
    Element* _details = nullptr;
    Element* _rabbit = nullptr;
    Color _color;
    FloatEaser _alpha;
    float _secondsSeen = 0;
};

} // namespace warren
