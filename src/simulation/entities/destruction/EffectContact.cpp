/*
 * Answers whether an effect can pass between two entities, without changing either of them.
 * IsCatching compares the state of two effect components, while the other functions look at the
 * entities themselves: who fired a projectile, where a shield is, and what both stand on. No
 * results are stored, so each answer holds only for the current moment.
 */
#include "simulation/entities/destruction/EffectContact.h"

#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

bool IsCatching(const EffectComponent& source, const EffectComponent& target) {
    using DestroyComponentExtensions::IsDestroyed;
    // This is one-way: the source must be active and the target not yet, so two entities that
    // already share an effect don't catch it from each other.
    return source.isAffected && source.affectOnContact && target.IsEnabled() && !target.isImmune &&
           !target.isAffected && !IsDestroyed(target.entity) && !IsDestroyed(source.entity);
}

bool IsShotOf(const LevelEntity& projectile, const LevelEntity& shooter) {
    return projectile.projectileComponent && projectile.projectileComponent->shooter.Get() == &shooter;
}

bool IsShieldedFromShot(const LevelEntity& entity, const LevelEntity& projectile) {
    constexpr float ShieldRadius = 0.48f;
    if (!projectile.projectileComponent)
        return false;
    const LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(&entity);
    // The distance is measured to the shield, not to the entity. A projectile 0.6 away is still
    // kept out, as is one at exactly 0.48, but one at 0.3 is already inside.
    return shield && projectile.DistanceTo(*shield) >= ShieldRadius;
}

namespace {

bool ShareGround(const LevelEntity& a, const LevelEntity& b) {
    const LevelEntity* groundOfA = GroundedComponentExtensions::GroundEntityToCenterTo(&a, false);
    const LevelEntity* groundOfB = GroundedComponentExtensions::GroundEntityToCenterTo(&b, false);
    // One of them stands on the other.
    if (groundOfA == &b || groundOfB == &a)
        return true;
    // An entity in motion also counts as standing where it is going to land. The null checks
    // matter: without them, two entities without any ground would count as sharing one.
    return (groundOfB &&
            (groundOfB == groundOfA || groundOfB == MovementComponentExtensions::ProjectedLandingEntity(&a))) ||
           (groundOfA && groundOfA == MovementComponentExtensions::ProjectedLandingEntity(&b));
}

} // namespace

bool DoEffectsReach(const LevelEntity& entity, const LevelEntity& source, bool isSourceEffectFlat) {
    const bool isFlat = FlatnessComponentExtensions::IsFlat(&entity);
    // Two flat or two raised entities never need shared ground. A flat entity next to a raised
    // source always does, whatever isSourceEffectFlat says.
    const bool needsSharedGround =
        isFlat != FlatnessComponentExtensions::IsFlat(&source) && (isFlat || isSourceEffectFlat);
    return !needsSharedGround || ShareGround(entity, source);
}

} // namespace warren
