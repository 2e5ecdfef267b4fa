#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

class ProjectileShooterComponent final : public EntityComponent {
public:
    // Distance from the centre of the shooter to the point where its projectiles start, in tiles.
    float projectileSpawnDistance = 0.4f;

    // How far from their position the shooter's projectiles are drawn, in tiles.
    Vector2 projectileDisplayOffset;

    // Name of the entity to shoot. If empty, it is the projectile of the shooter's element.
    std::string projectileTemplateOverride;

    static const Record<ProjectileShooterComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.projectileShooterComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // Returns a projectile that isn't in the level yet, or null if there is none of the shooter's element.
    LevelEntity* CreateProjectile();

private:
    Vector2 _projectileDisplayOffsetOfTemplate;
};

} // namespace warren
