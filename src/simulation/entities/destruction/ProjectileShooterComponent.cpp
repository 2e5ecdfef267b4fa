/*
 * Holds the projectile settings of a shooter and takes its projectiles from the entity pool. The
 * display offset can change during play, so its value is saved when the entity is created and
 * restored when it is pooled. CreateProjectile() only prepares the projectile; launching it is a
 * separate step.
 */
#include "simulation/entities/destruction/ProjectileShooterComponent.h"

#include "engine/Record.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"

namespace warren {

const Record<ProjectileShooterComponent>& ProjectileShooterComponent::Settings() {
    static const Record<ProjectileShooterComponent> Fields = {
        Component::Settings(),
        {"projectileSpawnDistance", &ProjectileShooterComponent::projectileSpawnDistance},
        {"projectileDisplayOffset", &ProjectileShooterComponent::projectileDisplayOffset},
        {"projectileTemplateOverride", &ProjectileShooterComponent::projectileTemplateOverride},
    };
    return Fields;
}

void ProjectileShooterComponent::OnCreate() {
    _projectileDisplayOffsetOfTemplate = projectileDisplayOffset;
}

void ProjectileShooterComponent::OnPool() {
    projectileDisplayOffset = _projectileDisplayOffsetOfTemplate;
}

LevelEntity* ProjectileShooterComponent::CreateProjectile() {
    LevelEnvironment& environment = *entity->environment;
    // Handed to the pool with each request, to make the shooter's tile the start coordinate of the
    // projectile.
    const auto standAtShooter = [this](LevelEntity& projectile) {
        projectile.tileObject->startCoordinate = LevelEnvironment::CoordinateAt(entity->WorldCenter());
    };
    // A template name takes precedence, and the element of the shooter is then ignored.
    if (!projectileTemplateOverride.empty())
        return environment.entityPool->UnpoolEntity(projectileTemplateOverride, &environment, standAtShooter);

    const TileObjectPtr object =
        LocalBuilderItemManager::GetObstacleObject(ObstacleType::Projectile, entity->kind.elementalType);
    return object ? environment.entityPool->UnpoolEntity(object, &environment, standAtShooter) : nullptr;
}

} // namespace warren
