#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// Shows distant lightning as a glow in a part of the sky. It must not harm players with photosensitive epilepsy, so it
// brightens slowly, doesn't flicker, and leaves most of the screen as it is.
class LightningAnimator final : public Component, public LevelDrawable {
public:
    static constexpr float GreatestBrightness = 0.22f;
    static constexpr float Duration = 2.6f; // in seconds

    void Watch(LevelView& levelView);

    // From 0 to GreatestBrightness; 0 most of the time.
    float Brightness() const;

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    void WaitForNext();

    LevelView* _levelView = nullptr;
    float _time = 0; // seconds since the glow began; negative before it begins
    Vector2 _place;  // relative to the centre of the screen; 1 is half the screen's height
};

} // namespace warren
