#pragma once

#include "entities/EntityComponent.h"

namespace warren {

// Lets the entity blast its own tile or, with a big explosion, the four next to it too.
class ExplosionComponent final : public EntityComponent {
public:
    bool smallExplosion = false;
    bool explodesOnDestroy = true;
    bool isHurtByExplosions = true;

    static const Record<ExplosionComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override;

    void Explode(bool bigExplosion);
};

namespace ExplosionComponentExtensions {

// When the entity begins to be destroyed. What falls into water doesn't go off.
void ExplodeIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);

} // namespace ExplosionComponentExtensions

} // namespace warren
