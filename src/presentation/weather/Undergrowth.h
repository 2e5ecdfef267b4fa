#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"
#include "presentation/weather/TriggerAnimation.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

class LevelView;

// Tufts of grass, or another plant if the theme has a rig for it, such as "tuft_forest". They bend when
// something stands in them.
class Undergrowth final : public Component, public LevelDrawable {
public:
    struct Tuft {
        LivingEntity ground;
        Vector2 offset; // from the centre of the ground
        Rig rig;
        TriggerAnimation animation;
    };

    float tuftsPerGround = 0.07f;

    // Call this before the first level is built.
    void Watch(LevelView& levelView);

    void LateUpdate() override;
    void OnDestroy() override { _setUps.End(); }
    void Draw(DrawList& list) override;

private:
    void Grow();

    LevelView* _levelView = nullptr;
    Subscription _setUps;
    std::vector<Tuft> _tufts;
};

} // namespace warren
