/*
 * Lets a soft glow rise and fade in the upper part of the screen at random intervals. A single
 * clock drives it: WaitForNext sets it below zero for the pause, LateUpdate moves it on, and
 * Brightness derives the strength from it. The clock runs in any theme, but Draw shows the glow
 * only in Theme::Hell.
 */
#include "presentation/weather/LightningAnimator.h"

#include "core/SharedRandom.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"

#include <cmath>
#include <numbers>

namespace warren {

void LightningAnimator::Watch(LevelView& levelView) {
    _levelView = &levelView;
    WaitForNext();
}

void LightningAnimator::WaitForNext() {
    // A value of -7 means seven dark seconds before the glow begins.
    _time = -SharedRandom::Between(5, 12);
    _place = {SharedRandom::Between(-1.5f, 1.5f), SharedRandom::Between(0.5f, 0.9f)};
}

float LightningAnimator::Brightness() const {
    if (_time <= 0)
        return 0;
    // Squaring the sine makes the glow start and end without a jump in speed. At 0.65 of 2.6
    // seconds the square is 0.5, so the brightness is 0.11; at 1.3 seconds it reaches the full
    // 0.22.
    const float wave = std::sin(std::numbers::pi_v<float> * _time / Duration);
    return GreatestBrightness * wave * wave;
}

void LightningAnimator::LateUpdate() {
    _time += _levelView->FrameSeconds();
    if (_time >= Duration)
        WaitForNext();
}

void LightningAnimator::Draw(DrawList& list) {
    const float brightness = Brightness();
    const Sprite* glow = _levelView->GetMedia().Sprites().Find("particles", "glow");
    if (brightness <= 0 || !glow || _levelView->Environment().GetTheme() != Theme::Hell)
        return;
    const View& view = _levelView->view;
    // Makes the glow 1.6 half screens high, whatever the sprite's size: with a halfHeight of 5 and
    // a sprite height of 2, the scale is 4 and the glow 8 high. The width is stretched by another
    // 1.6 below.
    const float size = 1.6f * view.halfHeight / glow->bounds.height;
    list.Add(*glow, Transform2D::Of(view.center + _place * view.halfHeight, 0, {1.6f * size, size}),
             OrderIn(SortingLayer::Weather, 2), {1, 0.9f, 0.8f, brightness}, Blend::Additive);
}

} // namespace warren
