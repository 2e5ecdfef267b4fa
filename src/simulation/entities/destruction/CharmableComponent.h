#pragma once

#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

// Charm: whoever is charmed is on the rabbit's side. It never ends by itself.
class CharmableComponent : public EffectComponent {
public:
    CharmableComponent();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.charmableComponent, this); }
    const Traits& GetTraits() const override;
    bool ShouldAffectByEntity(const LevelEntity& other) const override;
    void AffectByEntity(LevelEntity& other) override;

    // On different sides. What can't be charmed is nobody's enemy.
    bool IsEnemy(const LevelEntity* other) const;

private:
    bool CountsAsCharmed() const { return isAffected || WillBeAffected(); }
};

// A charmed enemy stops attacking.
class EnemyCharmableComponent final : public CharmableComponent {
public:
    void AffectByEntity(LevelEntity& other) override;
};

} // namespace warren
