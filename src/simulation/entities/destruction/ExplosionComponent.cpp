/*
 * Sets off explosions at an entity's position through the explosion system of its environment.
 * ExplodeIfNeeded decides from the settings and the destroyer whether there is an explosion and
 * how big it is, and Explode then carries it out tile by tile. Explode needs an entity that is in
 * an environment.
 */
#include "simulation/entities/destruction/ExplosionComponent.h"

#include "core/Direction.h"
#include "engine/Record.h"
#include "simulation/ExplosionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/OffGroundComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"

namespace warren {

const Record<ExplosionComponent>& ExplosionComponent::Settings() {
    // Built on the first call, so the base class's settings are available regardless of the order
    // in which source files are initialized.
    static const Record<ExplosionComponent> Fields = {
        Component::Settings(),
        {"smallExplosion", &ExplosionComponent::smallExplosion},
        {"explodesOnDestroy", &ExplosionComponent::explodesOnDestroy},
        {"isHurtByExplosions", &ExplosionComponent::isHurtByExplosions},
    };
    return Fields;
}

void ExplosionComponent::OnCreate() {
    // OnPool writes these copies back, so they must be taken before anything changes the public
    // fields.
    _explodesOnDestroyByDefault = explodesOnDestroy;
    _isHurtByExplosionsByDefault = isHurtByExplosions;
}

void ExplosionComponent::OnPool() {
    explodesOnDestroy = _explodesOnDestroyByDefault;
    isHurtByExplosions = _isHurtByExplosionsByDefault;
}

void ExplosionComponent::Explode(bool bigExplosion) {
    ExplosionSystem& explosions = *entity->environment->explosionSystem;
    const Vector2 center = entity->WorldCenter();
    // A shield reduces a big explosion to the entity's own tile. This is decided before the first
    // tile explodes, so the blast can't alter its own reach by what it does to the shield.
    const bool reachesNeighbours = bigExplosion && !ShieldComponentExtensions::IsShielded(entity);

    explosions.ExplodeTile(center, *entity);
    if (!reachesNeighbours)
        return;
    for (const Direction direction : DirectionHelper::Enumerator())
        explosions.ExplodeTile(center + DirectionExtensions::ToVector2(direction), *entity);
}

namespace ExplosionComponentExtensions {

void ExplodeIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer) {
    ExplosionComponent* explosion = entity.explosionComponent;
    // The water test looks at the destroyer, not at the ground under the entity.
    if (explosion && explosion->explodesOnDestroy &&
        OffGroundComponentExtensions::GetOffGroundType(&destroyer) != OffGroundType::Water)
        explosion->Explode(!explosion->smallExplosion);
}

bool IsExploded(const LevelEntity& entity) {
    return entity.explosionComponent && entity.explosionComponent->explodesOnDestroy &&
           DestroyComponentExtensions::IsDestroyed(&entity);
}

} // namespace ExplosionComponentExtensions

} // namespace warren
