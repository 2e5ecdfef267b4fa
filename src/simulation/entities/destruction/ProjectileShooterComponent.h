#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

class ProjectileShooterComponent final : public EntityComponent {
public:
    // From the centre of the shooter to where its projectiles begin.
    float projectileSpawnDistance = 0.4f;

    // The entity to shoot, instead of the projectile of the shooter's element.
    std::string projectileTemplateOverride;

    static const Record<ProjectileShooterComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.projectileShooterComponent, this); }

    // Has no place in the level before it is shot. Null when there is no projectile of the element.
    LevelEntity* CreateProjectile();
};

} // namespace warren
