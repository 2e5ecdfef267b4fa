#pragma once

#include "core/Direction.h"
#include "entities/EntityComponent.h"
#include "level/TileObjectKind.h"

namespace warren {

// Flies straight until it hits something or its time is over.
class ProjectileComponent final : public EntityComponent {
public:
    int lifetimeTicks = 192;
    float shootDistance = 10;

    // May have ended its life meanwhile.
    LevelEntity* shooter = nullptr;
    Direction direction = Direction::None;

    static const Record<ProjectileComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override;
    void OnPool() override;

    int LifetimeTimeScaledTicks() const { return 2 * lifetimeTicks; }

    // Puts it into the shooter's level. It starts to fly at the end of the tick.
    void ShootFromEntity(LevelEntity& shootingEntity, Direction shootDirection);

    void EaseThenDestroy(int timeScaledTicks, Vector2 endPosition);

    // Another projectile, of the new element, flies on in its place.
    void ConvertToElementalType(ElementalType elementalType);

private:
    LevelEntity* FindShield() const;
    void IgnoreSpikesAround(const LevelEntity& shootingEntity);
};

} // namespace warren
