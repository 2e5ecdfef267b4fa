#pragma once

#include "engine/Rect.h"
#include "entities/EntityComponent.h"

#include <array>

namespace warren {

// Lets the entity blast its own tile or, with a big explosion, the four next to it too.
class ExplosionComponent final : public EntityComponent {
public:
    bool smallExplosion = false;
    bool explodesOnDestroy = true;
    bool isHurtByExplosions = true;

    static const Record<ExplosionComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override;
    void OnCreate() override;
    void OnPool() override;

    void Explode(bool bigExplosion);

    // A little smaller than a tile, so that it doesn't touch the neighbours.
    static Rect ExplosionRectWithCenterPoint(Vector2 center);

private:
    // A crown changes what the template says, until the end of the entity's life.
    bool _explodesOnDestroyByTemplate = true;
    bool _isHurtByExplosionsByTemplate = true;
};

namespace ExplosionComponentExtensions {

// What falls into water doesn't go off.
void ExplodeIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);

bool IsExploded(const LevelEntity* entity);

} // namespace ExplosionComponentExtensions

} // namespace warren
