/*
 * Spins one coin in and lets it bounce. After Get, Update grows and turns the coin until Duration
 * has passed; then Land sets off the spring that later updates follow. Get needs the coin that
 * OnCreate finds.
 */
#include "app/modals/win/GoldFoundGraphic.h"

#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ParticlePicture.h"

#include <cmath>
#include <numbers>
#include <string>

namespace warren {

namespace {

constexpr float Turns = 2;

} // namespace

void GoldFoundGraphic::OnCreate() {
    _coin = &Child<Element>(*this, "coin").Owner();
    _coin->SetActive(false);
    _size.JumpTo(1);
}

void GoldFoundGraphic::Get(int number) {
    _number = number;
    _seconds = 0;
    _isSpinning = true;
    _coin->SetActive(true);
    Update();
}

void GoldFoundGraphic::Update() {
    const float seconds = GetScene().clock.unscaledDelta;
    if (!_isSpinning) {
        if (!_size.IsAtRest()) {
            _size.Advance(seconds);
            _coin->scale = {_size.value, _size.value, 1};
        }
        return;
    }
    _seconds += seconds;
    const float progress = std::min(_seconds / Duration.seconds, 1.f);
    const float eased = progress * progress * (3 - 2 * progress);
    const float size = 0.4f + 0.9f * eased;
    // The width follows the cosine, so the coin is edge-on at progress 0.25 and 0.75. Its height
    // grows from 0.4 to 1.3.
    _coin->scale = {size * std::abs(std::cos(std::numbers::pi_v<float> * Turns * progress)), size, 1};
    if (progress == 1)
        Land();
}

void GoldFoundGraphic::Land() {
    constexpr float Impact = 9;
    _isSpinning = false;
    // Takes over at the size where the spin ended, moving inwards.
    _size.value = 1.3f;
    _size.velocity = -Impact;
    Child<ParticlePicture>(*this, "sparks").Play();
    const CanvasMedia& media = MediaOf(*this);
    if (media.playSound)
        media.playSound("coin_" + std::to_string(_number + 1));
    // The local constant hides the enum, hence the qualified name.
    if (media.playImpact)
        media.playImpact(warren::Impact::Light);
}

} // namespace warren
