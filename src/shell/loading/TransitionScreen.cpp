/*
 * Drives the look of the loading screen from the unscaled time it has been seen. Update advances
 * the fade that AnimateAlpha set up, and derives the opacity of the rabbit and the details from
 * _secondsSeen, which is why ShowDetails only needs to change that number.
 */
#include "shell/loading/TransitionScreen.h"

#include "backend/AppVersion.h"
#include "core/Device.h"
#include "core/SharedRandom.h"
#include "engine/Scene.h"
#include "engine/input/KeyName.h"
#include "shell/levels/KeyBindings.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/panels/Waiting.h"

#include <algorithm>
#include <string>

namespace warren {

void TransitionScreen::OnCreate() {
    _details = &Child<Element>(*this, "details");
    _details->tint.a = 0;
    _rabbit = &Child<Element>(*this, "rabbit");
    _rabbit->tint.a = 0;
    _color = GetComponent<Picture>()->GetColor();
    _bar = &Child<ProgressBar>(*this, "bar");
    _encouragementText = &Child<Label>(*this, "tip");
    Child<Label>(*this, "version").SetText(AppVersion());
    DisplayRandomSubText();
    SetAlpha(1);
}

void TransitionScreen::DisplayRandomSubText() {
    constexpr int TipCount = 6;
    constexpr int TipWithKey = 3;
    const int tip = 1 + SharedRandom::Generator().Next(TipCount);
    // Only tip 3 has a touch variant, so a mobile device gets the term "LoadingScreen/3_TOUCH".
    const char* hands = tip == TipWithKey && Device::IsMobile() ? "_TOUCH" : "";
    _encouragementText->SetTerm("LoadingScreen/" + std::to_string(tip) + hands);
    _encouragementText->SetParam("KEY", NameOfKey(KeyBindings::Of("Restart"), MediaOf(*this).terms));
}

// Starts from the current opacity, so a fade can be reversed halfway without a jump. A duration of
// 0 applies the value at once, and IsFading() is then false.
void TransitionScreen::AnimateAlpha(float alpha, RealSeconds duration) {
    _alpha = {_alpha.current, alpha, duration.seconds, EaseFunction::SinusoidalOut};
    if (duration.seconds <= 0)
        _alpha.current = alpha;
    GetComponent<Element>()->tint.a = _alpha.current;
}

void TransitionScreen::AnimateOut(RealSeconds duration) {
    _bar->SetProgress(1);
    AnimateAlpha(0, duration);
}

void TransitionScreen::SetColor(Color color) {
    // Sets the target as well as the picture, because Update would otherwise blend the picture
    // back to the old colour.
    _color = color;
    GetComponent<Picture>()->SetColor(color);
}

void TransitionScreen::Update() {
    constexpr float SecondsWithoutRabbit = 0.5f;
    constexpr float DetailsFadeSeconds = 0.25f;
    const float seconds = GetScene().clock.unscaledDelta;
    if (IsFading())
        _alpha.Update(seconds);
    GetComponent<Element>()->tint.a = _alpha.current;
    _secondsSeen += seconds;
    // Reaches 0.4 after 2.1 seconds, for example, and 1 after 2.25. The rabbit fades out during
    // the same quarter of a second.
    _details->tint.a = std::clamp((_secondsSeen - SecondsWithoutDetails) / DetailsFadeSeconds, 0.f, 1.f);
    const bool isRunning = _secondsSeen > SecondsWithoutRabbit && !AreDetailsSeen();
    const float change = seconds / DetailsFadeSeconds;
    _rabbit->tint.a = std::clamp(_rabbit->tint.a + (isRunning ? change : -change), 0.f, 1.f);
    auto& cover = *GetComponent<Picture>();
    // Covers a share of the remaining difference in each frame: 0.2 for a frame of 0.05 seconds.
    // The limit of 1 keeps a long frame from overshooting the target.
    cover.SetColor(Mix(cover.GetColor(), _color, std::min(1.f, change)));
    OnWaiting().Raise();
}

} // namespace warren
