#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// A far storm: now and then a part of the sky glows up softly, two or three times. Nobody may be harmed by it, so it
// swells slowly, stays off most of the screen, and brightens it by a few hundredths only.
class Lightning final : public Component, public LevelDrawable {
public:
    static constexpr float GreatestBrightness = 0.06f;
    static constexpr float SecondsPerPulse = 1.4f;

    void Watch(LevelView& levelView);

    // 0 most of the time.
    float Brightness() const;

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    void WaitForNext();

    LevelView* _levelView = nullptr;
    float _time = 0; // since the glow began; negative before
    int _pulses = 0;
    Vector2 _place; // from the middle of the screen, in halves of its height
};

} // namespace warren
