#pragma once

#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

class LevelView;

// After a loss, makes the entity that destroyed the player's rabbit blink until the level restarts.
class LossHighlight final : public Component {
public:
    // Call this before the first level is built.
    void Watch(LevelView& levelView);

    void LateUpdate() override;
    void OnDestroy() override;

private:
    void SetTint(Color tint) const;

    LevelView* _levelView = nullptr;
    Subscription _destructions;
    Subscription _setUps;
    LivingEntity _destroyer;
    float _seconds = 0; // seconds since the loss
};

} // namespace warren
