#pragma once

#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

// The charm effect: a charmed entity is on the rabbit's side. Charm never ends by itself.
class CharmableComponent : public EffectComponent {
public:
    CharmableComponent();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.charmableComponent, this); }
    const Traits& GetTraits() const override;
    bool ShouldAffectByEntity(const LevelEntity& other) const override;
    void AffectByEntity(LevelEntity& other) override;

    // Whether this entity and the other one are on different sides. An entity that can't be charmed has no enemies.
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
