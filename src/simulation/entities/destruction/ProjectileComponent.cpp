/*
 * Launches a projectile from its shooter, puts it into the level and ends its flight when its time
 * is over. ShootFromEntity() first records the shooter and direction, then places the projectile,
 * and only then looks for spikes and shields, because those steps work with a projectile that is
 * already in position. The flight itself is an easing towards an end point, started by
 * EaseThenDestroy(). ConvertToElementalType() hands the state of a running flight to another
 * entity from the pool, which covers the rest of the way.
 */
#include "simulation/entities/destruction/ProjectileComponent.h"

#include "core/FloatExtensions.h"
#include "engine/Record.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/ProjectileSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>

namespace warren {

namespace {

// Accepts null and entities that aren't ground, and returns null for both, so callers can pass the
// result of a ground lookup unchecked.
LevelEntity* SpikesOn(const LevelEntity* ground) {
    return ground && ground->groundComponent ? ground->groundComponent->GroundedObstacleOfType(ObstacleType::Spikes)
                                             : nullptr;
}

} // namespace

const Record<ProjectileComponent>& ProjectileComponent::Settings() {
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const Record<ProjectileComponent> Fields = {
        Component::Settings(),
        {"lifetimeTicks", &ProjectileComponent::lifetimeTicks},
        {"shootDistance", &ProjectileComponent::shootDistance},
    };
    return Fields;
}

// Clears what belongs to one flight, so that a reused projectile doesn't keep the shooter of its
// previous one.
void ProjectileComponent::OnPool() {
    shooter = {};
    direction = Direction::None;
    displayOffset = {};
}

// The projectile must already have its environment, and the shooter must have a
// ProjectileShooterComponent, because neither is checked here.
void ProjectileComponent::ShootFromEntity(LevelEntity& shootingEntity, Direction shootDirection) {
    shooter = &shootingEntity;
    direction = shootDirection;
    // Copied at launch, so a later change of the shooter's offset doesn't move projectiles that
    // are already flying.
    displayOffset = shootingEntity.projectileShooterComponent->projectileDisplayOffset;

    const float distance = shootingEntity.projectileShooterComponent->projectileSpawnDistance;
    // With a spawn distance of 0.4, a shooter centred at (3, 5) and a direction vector of (1, 0),
    // the projectile starts at (3.4, 5). It takes over the height of its shooter, on which its
    // later hits depend.
    PlaceAt(shootingEntity.WorldCenter() + DirectionExtensions::ToVector2(direction) * distance,
            FlatnessComponentExtensions::IsFlat(&shootingEntity));
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "spawn", false, direction);
    IgnoreSpikesUnder(shootingEntity);

    // A projectile that starts at a shield is destroyed at once, and its movement is never queued.
    if (LevelEntity* shield = FindShield(shootingEntity))
        entity->destroyComponent->DestroyByEntity(*shield);
    else
        entity->environment->projectileSystem->QueueProjectileMovement(*entity, direction);
}

// Placing the projectile doesn't count as movement.
void ProjectileComponent::PlaceAt(Vector2 position, bool isFlat) {
    // The translation is cleared after the update, because the update is what would otherwise
    // count as a move. Both come before the entity is added, so that it enters the level at its
    // final position.
    entity->positionTracker->UpdatePosition(position);
    entity->positionTracker->ClearTranslation();
    if (entity->flatnessComponent)
        entity->flatnessComponent->isFlat = isFlat;
    entity->environment->AddLevelEntity(*entity);
}

void ProjectileComponent::IgnoreSpikesUnder(const LevelEntity& shootingEntity) {
    // Looks at the ground under the shooter first. The entity returned by FromLandingEntity() is a
    // fallback, used only if that ground has no spikes.
    const LevelEntity* spikes = SpikesOn(GroundedComponentExtensions::GroundEntityToCenterTo(&shootingEntity, false));
    if (!spikes)
        spikes = SpikesOn(MovementComponentExtensions::FromLandingEntity(&shootingEntity));
    if (spikes)
        entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, spikes->mainCollider);
}

// The shooter's current shield takes precedence. Otherwise the first wall shield that touches the
// projectile counts, which is why the projectile has to be placed before this call.
LevelEntity* ProjectileComponent::FindShield(const LevelEntity& shootingEntity) const {
    if (LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(&shootingEntity))
        return shield;
    const std::vector<LevelEntity*> shields = entity->collisionComponent->EntitiesInContact(ObstacleType::WallShield);
    return shields.empty() ? nullptr : shields.front();
}

void ProjectileComponent::EaseThenDestroy(int timeScaledTicks, Vector2 endPosition) {
    EasingComponentExtensions::QueueEaseIntoPosition(*entity, endPosition, EaseFunction::Linear, timeScaledTicks,
                                                     [this] {
                                                         // Something else may have destroyed the projectile
                                                         // before the easing completes, and it must not be
                                                         // destroyed twice. At the end of a full flight it
                                                         // counts as destroyed by itself.
                                                         if (!DestroyComponentExtensions::IsDestroyed(entity))
                                                             entity->destroyComponent->DestroyByEntity(*entity);
                                                     });
}

// The replacement is fetched before anything is changed, so if there is none, the old projectile
// flies on untouched.
void ProjectileComponent::ConvertToElementalType(ElementalType elementalType) {
    LevelEnvironment& environment = *entity->environment;
    const TileObjectPtr object = LocalBuilderItemManager::GetObstacleObject(ObstacleType::Projectile, elementalType);
    LevelEntity* converted = object ? environment.entityPool->UnpoolEntity(object, &environment) : nullptr;
    if (!converted)
        return;

    // At least one tick, because a flight of 0 ticks would never end.
    const EasingComponent& easing = *entity->easingComponent;
    // With 0.3 ticks left, rounding gives 0 and the maximum raises it to 1.
    const int remainingTicks = std::max(1, FloatExtensions::RoundToInt(easing.TicksUntilComplete()));
    const Vector2 endPosition = easing.EaseEndPosition();
    const Vector2 position = entity->WorldCenter();
    const bool isFlat = FlatnessComponentExtensions::IsFlat(entity);

    ProjectileComponent& flight = *converted->projectileComponent;
    // OnPool() clears these three fields, so they are copied before the old projectile is removed.
    flight.shooter = shooter;
    flight.direction = direction;
    flight.displayOffset = displayOffset;
    environment.RemoveEntity(*entity);

    flight.PlaceAt(position, isFlat);
    // The easing is linear, so the speed stays the same: with 5 of 10 tiles and 100 of 200 ticks
    // left, the replacement covers 5 tiles in 100 ticks.
    flight.EaseThenDestroy(remainingTicks, endPosition);
    Cues::SpawnParticles(*converted, "ProjectileConvertParticles");
}

} // namespace warren
