/*
 * Remembers who destroyed the local player and tints the view of that entity anew in each frame. A
 * completed set-up ends this. The blinking uses the level's time, so it halts in a pause.
 */
#include "presentation/LossHighlight.h"

#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"

#include <cmath>
#include <numbers>

namespace warren {

void LossHighlight::Watch(LevelView& levelView) {
    _levelView = &levelView;
    LevelEnvironment& environment = levelView.Environment();
    _destructions = environment.destroySystem->onEntityWillDestroy.Add(
        [this, &environment](LevelEntity* destroyer, const LevelEntity& destroyed) {
            if (&destroyed != environment.localPlayer)
                return;
            _destroyer = destroyer;
            _seconds = 0;
        });
    _setUps = levelView.Manager().onSetUpComplete.Add([this] {
        // The tint must be reset before `_destroyer` is cleared, because SetTint() finds the view
        // through it.
        SetTint(White);
        _destroyer = {};
    });
}

void LossHighlight::OnDestroy() {
    _destructions.End();
    _setUps.End();
}

void LossHighlight::SetTint(Color tint) const {
    const LevelEntity* entity = _destroyer.Get();
    if (EntityView* view = entity ? _levelView->FindView(*entity) : nullptr)
        view->tint = tint;
}

void LossHighlight::LateUpdate() {
    constexpr Color Alarm = {1, 0.35f, 0.3f, 1};
    constexpr float BlinksPerSecond = 4;
    _seconds += _levelView->FrameSeconds();
    // A cosine wave that starts without alarm: 0 at 0 s, 1 at 0.125 s and 0 again at 0.25 s, which
    // makes four blinks per second.
    const float alarm = 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * BlinksPerSecond * _seconds);
    SetTint(Mix(White, Alarm, alarm));
}

} // namespace warren
