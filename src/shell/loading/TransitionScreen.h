#pragma once

#include "engine/Color.h"
#include "ui/ProgressBar.h"

namespace warren {

class Label;

// Hides the change from one scene to the next. After half a second it shows a running rabbit, and after two seconds a
// progress bar and a tip. Uses the template "transition_screen".
class TransitionScreen final : public Component {
public:
    static constexpr float SecondsWithoutDetails = 2;

    ProgressBar& Bar() const { return *_bar; }
    Label& EncouragementText() const { return *_encouragementText; }

    void SetAlpha(float alpha) { AnimateAlpha(alpha, 0); }
    void AnimateAlpha(float alpha, RealSeconds duration);
    // Fades out, with a full progress bar.
    void AnimateOut(RealSeconds duration);
    bool IsFading() const { return _alpha.tickDuration > 0 && !_alpha.IsComplete(); }
    bool IsOpaque() const { return _alpha.current >= 1; }

    void SetColor(Color color);
    void FadeToColor(Color color) { _color = color; }

    void DisplayRandomSubText();

    // Shows the bar and the tip immediately. Call this if a long wait is expected.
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
