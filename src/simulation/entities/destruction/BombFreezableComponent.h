#pragma once

#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

class BombTriggerComponent;

// Freezing a lit bomb pauses its fuse.
class BombFreezableComponent final : public FreezableComponent {
public:
    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;

private:
    BombTriggerComponent* LitFuse() const;
};

} // namespace warren
