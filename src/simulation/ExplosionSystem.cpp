#include "simulation/ExplosionSystem.h"

#include "core/VectorExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/animation/OneOffComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>

namespace warren {

namespace {

constexpr std::string_view ExplosionName = "explosion";

// How deeply explosions can be nested before further hits have to wait. Ordinary levels need far less.
constexpr int MaxNesting = 250;

// Whether the entity has entered the shield only in this tick. If so, it explodes as if it were still outside.
bool IsComingIntoShieldFromOutside(const LevelEntity& entity, const LevelEntity* shield) {
    constexpr float ShieldRadius = 0.5f;
    return shield &&
           shield->DistanceTo(entity.WorldCenter() - entity.positionTracker->LastFrameTranslation()) >= ShieldRadius;
}

// Whether the player stands on this ground and hasn't moved yet. Until the first move, neither the player nor the
// ground under the player can be damaged.
bool CarriesWaitingPlayer(const LevelEntity& ground) {
    const LevelEntity* player = ground.environment->localPlayer;
    return player && player->destroyComponent && player->destroyComponent->skipUpdates &&
           GroundedComponentExtensions::GroundEntityToCenterTo(player, false) == &ground;
}

bool Touches(const LevelEntity& entity, const LevelEntity& other) {
    const std::vector<LevelEntity*> touching = entity.collisionComponent->EntitiesInContact();
    return std::ranges::find(touching, &other) != touching.end();
}

// Explosions can't cross the border of a shield, except to entities that the exploding entity touches.
bool IsShieldedFrom(const LevelEntity& entity, const LevelEntity* shield, const LevelEntity& explodingEntity) {
    const LevelEntity* explodingShield = ShieldComponentExtensions::GetCurrentShield(&explodingEntity);
    const bool isComingIn = IsComingIntoShieldFromOutside(explodingEntity, explodingShield);
    if (shield == explodingShield)
        return isComingIn;
    return !entity.collisionComponent || !(isComingIn || Touches(entity, explodingEntity));
}

} // namespace

void ExplosionSystem::ExplodeTile(Vector2 center, LevelEntity& explodingEntity) {
    const Vector2 rounded = VectorExtensions::Round(center, 4);
    if (std::ranges::find(_centerPoints, rounded) == _centerPoints.end())
        _centerPoints.push_back(rounded);

    // A little smaller than the tile, so that entities on neighbouring tiles aren't hit.
    constexpr float Size = 0.99f;
    const Rect rect = {center.x - Size / 2, center.y - Size / 2, Size, Size};
    MakeExplosion();
    for (LevelEntity* entity : environment.EntitiesWithinRect(rect))
        ExplodeEntity(*entity, explodingEntity);
}

void ExplosionSystem::ExplodeEntity(LevelEntity& entity, LevelEntity& explodingEntity) {
    const LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(&entity);
    if (shield)
        shield->wallShieldComponent->AnimateHit();
    if (DestroyComponentExtensions::IsDestroyed(&entity) || IsShieldedFrom(entity, shield, explodingEntity) ||
        CarriesWaitingPlayer(entity) || (entity.explosionComponent && !entity.explosionComponent->isHurtByExplosions))
        return;

    const Hit hit = {&entity, explodingEntity.WorldCenter()};
    if (_nesting == MaxNesting) {
        _waitingHits.push_back(hit);
        return;
    }
    ++_nesting;
    HurtEntity(hit);
    if (_nesting == 1) {
        for (size_t i = 0; i < _waitingHits.size(); ++i)
            HurtEntity(Hit(_waitingHits[i]));
        _waitingHits.clear();
    }
    --_nesting;
}

void ExplosionSystem::HurtEntity(const Hit& hit) {
    const LevelEntity* entity = hit.entity.Get();
    if (!entity)
        return;
    _explosion->positionTracker->UpdatePosition(hit.origin);
    _explosion->positionTracker->ClearTranslation(); // placing the explosion doesn't count as movement
    if (entity->triggerComponent && entity->triggerComponent->ShouldTriggerByEntity(*_explosion))
        entity->triggerComponent->TriggerByEntity(*_explosion);
    else if (entity->destroyComponent && entity->destroyComponent->ShouldDestroyByEntity(*_explosion))
        entity->destroyComponent->DestroyByEntity(*_explosion);
}

void ExplosionSystem::SyncedUpdate() {
    for (const Vector2 center : _centerPoints)
        DisplayExplosion(center);
    if (!_centerPoints.empty())
        onBatchedExplosionsDisplayed.Raise(_centerPoints);
    _centerPoints.clear();
}

void ExplosionSystem::DisplayExplosion(Vector2 center) const {
    LevelEntity* explosion = environment.AddLevelEntity(ExplosionName, LevelEnvironment::CoordinateAt(center));
    if (!explosion)
        return;
    explosion->positionTracker->UpdatePosition(center);
    // Shows the fire immediately. Otherwise the player would see the bare ground for a moment, because the exploded
    // entity is already gone.
    if (auto* effect = explosion->Owner().GetComponent<OneOffParticleComponent>())
        effect->Show();
    DestroyComponentExtensions::DisplayDestroyDecal(*explosion);
}

void ExplosionSystem::ResetSystem() {
    _centerPoints.clear();
    MakeExplosion();
}

// Creates the explosion entity, if there is none yet. Usually called before the first round, so that no tick has to do
// this. But entities that fall into lava may explode even while the level is being built.
void ExplosionSystem::MakeExplosion() {
    if (!_explosion)
        _explosion = environment.entityPool->UnpoolEntity(ExplosionName, nullptr);
}

} // namespace warren
