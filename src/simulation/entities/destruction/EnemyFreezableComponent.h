#pragma once

#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

// A frozen enemy stops attacking. When it thaws, it looks for a target again.
class EnemyFreezableComponent final : public FreezableComponent {
public:
    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;
};

} // namespace warren
