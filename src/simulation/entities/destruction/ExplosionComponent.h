#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Lets the entity blast its own tile or, with a big explosion, the four next to it too.
class ExplosionComponent final : public EntityComponent {
public:
    bool smallExplosion = false;
    bool explodesOnDestroy = true;
    bool isHurtByExplosions = true;

    static const Record<ExplosionComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.explosionComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    void Explode(bool bigExplosion);

private:
    // A crown may change what the template says, until the end of the entity's life.
    bool _explodesOnDestroyByDefault = true;
    bool _isHurtByExplosionsByDefault = true;
};

namespace ExplosionComponentExtensions {

// When the entity begins to be destroyed. What falls into water doesn't go off.
void ExplodeIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);

// Destroyed, if it is something that explodes then.
bool IsExploded(const LevelEntity& entity);

} // namespace ExplosionComponentExtensions

} // namespace warren
