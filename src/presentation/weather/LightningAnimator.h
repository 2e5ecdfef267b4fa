#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// A far storm: now and then a part of the sky glows up. Nobody may be harmed by it, so it swells slowly, once, and
// stays off most of the screen.
class LightningAnimator final : public Component, public LevelDrawable {
public:
    static constexpr float GreatestBrightness = 0.22f;
    static constexpr float Duration = 2.6f; // in seconds

    void Watch(LevelView& levelView);

    // 0 most of the time.
    float Brightness() const;

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    void WaitForNext();

    LevelView* _levelView = nullptr;
    float _time = 0; // since the glow began; negative before
    Vector2 _place;  // from the middle of the screen, in halves of its height
};

} // namespace warren
