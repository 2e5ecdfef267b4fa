/*
 * Adds the components for effects such as fire, ice, poison and charm, and those for destruction,
 * explosions and projectiles, to the table of types that the caller passes in. The strings are
 * independent of the class names, so both must be edited when a class is renamed.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/destruction/ArrowDestroyComponent.h"
#include "entities/destruction/BombFreezableComponent.h"
#include "entities/destruction/BurnableComponent.h"
#include "entities/destruction/CharmableComponent.h"
#include "entities/destruction/EnemyFreezableComponent.h"
#include "entities/destruction/ExplosionComponent.h"
#include "entities/destruction/PoisonableComponent.h"
#include "entities/destruction/ProjectileComponent.h"
#include "entities/destruction/ProjectileShooterComponent.h"
#include "entities/destruction/SawDestroyComponent.h"
#include "entities/destruction/TurretComponent.h"

namespace warren {

void AddDestructionComponents(ComponentTypes& types) {
    types.Add<EffectComponent>("EffectComponent");
    types.Add<BurnableComponent>("BurnableComponent");
    types.Add<GroundBurnableComponent>("GroundBurnableComponent");
    // The variants for enemies and bombs derive from FreezableComponent and override how ice
    // begins and ends. They are types of their own, so each needs its own name beside that of the
    // general one.
    types.Add<FreezableComponent>("FreezableComponent");
    types.Add<EnemyFreezableComponent>("EnemyFreezableComponent");
    types.Add<BombFreezableComponent>("BombFreezableComponent");
    types.Add<PoisonableComponent>("PoisonableComponent");
    types.Add<CharmableComponent>("CharmableComponent");
    types.Add<EnemyCharmableComponent>("EnemyCharmableComponent");
    types.Add<DestroyComponent>("DestroyComponent");
    types.Add<ProjectileDestroyComponent>("ProjectileDestroyComponent");
    types.Add<ArrowDestroyComponent>("ArrowDestroyComponent");
    types.Add<SawDestroyComponent>("SawDestroyComponent");
    types.Add<ExplosionComponent>("ExplosionComponent");
    types.Add<TurretComponent>("TurretComponent");
    types.Add<ProjectileShooterComponent>("ProjectileShooterComponent");
    types.Add<ProjectileComponent>("ProjectileComponent");
}

} // namespace warren
