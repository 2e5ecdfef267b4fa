#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Lets the entity explode. A small explosion damages only its own tile, a big one also the four tiles next to it.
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
    // The settings of the template. They are restored when the entity returns to its pool, because a crown may have
    // changed them.
    bool _explodesOnDestroyByDefault = true;
    bool _isHurtByExplosionsByDefault = true;
};

namespace ExplosionComponentExtensions {

// Call this when the destruction of the entity begins. Entities that fall into water don't explode.
void ExplodeIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);

// Whether the entity has exploded in the course of its destruction.
bool IsExploded(const LevelEntity& entity);

} // namespace ExplosionComponentExtensions

} // namespace warren
