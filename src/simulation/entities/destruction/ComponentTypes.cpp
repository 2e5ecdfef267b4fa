/*
 * Registers the effect, destruction and projectile components in the given ComponentTypes, each
 * under the name of its class. General classes such as DestroyComponent are listed beside their
 * specialisations, so an entity can use the plain behaviour or a variant.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/destruction/ArrowDestroyComponent.h"
#include "simulation/entities/destruction/BombFreezableComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/EnemyFreezableComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/destruction/SawDestroyComponent.h"
#include "simulation/entities/destruction/TurretComponent.h"

namespace warren {

// The names are separate string literals that the compiler doesn't compare with the classes. If a
// class is renamed, its string can stay, but whatever looks it up by name must use the string
// given here.
void AddDestructionComponents(ComponentTypes& types) {
    // This base class can be created on its own, because its GetTraits() returns default traits
    // instead of being pure virtual.
    types.Add<EffectComponent>("EffectComponent");
    types.Add<BurnableComponent>("BurnableComponent");
    types.Add<GroundBurnableComponent>("GroundBurnableComponent");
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
