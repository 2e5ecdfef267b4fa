#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"
#include "level/TileObjectKind.h"
#include "simulation/entities/LivingEntity.h"

namespace warren {

// Flies straight until it hits something or its time is over.
class ProjectileComponent final : public EntityComponent {
public:
    int lifetimeTicks = 192;
    float shootDistance = 10;

    LivingEntity shooter;
    Direction direction = Direction::None;
    Vector2 displayOffset; // how far from its position the projectile is drawn, in tiles

    static const Record<ProjectileComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.projectileComponent, this); }
    void OnPool() override;

    int LifetimeTimeScaledTicks() const { return 2 * lifetimeTicks; }

    // Adds the projectile to the shooter's level. It starts to fly at the end of the tick.
    void ShootFromEntity(LevelEntity& shootingEntity, Direction shootDirection);

    void EaseThenDestroy(int timeScaledTicks, Vector2 endPosition);

    // Replaces the projectile by one of the given element, which flies on. Does nothing if there
    // is none of that element.
    void ConvertToElementalType(ElementalType elementalType);

private:
    void PlaceAt(Vector2 position, bool isFlat);
    void IgnoreSpikesUnder(const LevelEntity& shootingEntity);
    LevelEntity* FindShield(const LevelEntity& shootingEntity) const;
};

} // namespace warren
