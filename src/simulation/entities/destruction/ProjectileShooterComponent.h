#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

class ProjectileShooterComponent final : public EntityComponent {
public:
    // From the centre of the shooter to where its projectiles begin.
    float projectileSpawnDistance = 0.4f;

    // Where its projectiles are drawn, from where they are.
    Vector2 projectileDisplayOffset;

    // The entity to shoot, instead of the projectile of the shooter's element.
    std::string projectileTemplateOverride;

    static const Record<ProjectileShooterComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.projectileShooterComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // Has no place in the level before it is shot. Null when there is no projectile of the element.
    LevelEntity* CreateProjectile();

private:
    Vector2 _projectileDisplayOffsetOfTemplate;
};

} // namespace warren
