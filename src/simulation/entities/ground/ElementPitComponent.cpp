/*
 * Turns toggle changes into the pit's elemental effect and hands the element on to projectiles.
 * OnCreate() looks up the effect and registers the callbacks; without an effect it registers none,
 * and the pit stays inactive. Switching the toggle queues or removes the effect, whose change
 * event then converts projectiles in contact and reports a new follow cost. Projectiles that
 * arrive later reach ConvertProjectile() through the collision callback.
 */
#include "simulation/entities/ground/ElementPitComponent.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/EasingComponent.h"

namespace warren {

void ElementPitComponent::OnCreate() {
    _effect = EffectComponentExtensions::GetEffectComponent(entity, entity->kind.elementalType);
    if (!_effect)
        return; // the catalogue defines no element for this pit
    entity->toggleComponent->onToggleChanged.AddForever([this](bool isOn, LevelEntity*) { OnToggleChanged(isOn); });
    // Gives the effect an update of one time-scaled tick right away when the start state changes.
    entity->toggleComponent->onStartOnChanged.AddForever([this](bool) { _effect->SyncedUpdate(0, 1); });
    entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) { ConvertProjectile(other); });
    _effect->onIsAffectedChanged.AddForever([this](bool isAffected, LevelEntity&) {
        // Projectiles already in contact cause no new enter event, so they are tried again now
        // that the active effect can also convert other elements.
        if (isAffected)
            ConvertProjectilesInContact();
        ChangeFollowCost();
    });
}

void ElementPitComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Set at each unpooling, because the start state comes from the tile object that the level
    // supplies.
    if (_effect)
        _effect->affectOnStart = !entity->tileObject->HasStartFeature(StartFeature::OffState);
}

void ElementPitComponent::OnToggleChanged(bool isOn) {
    if (isOn)
        _effect->QueueAffectByEntity(*entity);
    else
        _effect->Unaffect(*entity, true);
}

void ElementPitComponent::ChangeFollowCost() const {
    const auto coordinate = NearestCoordinate(entity);
    if (coordinate && entity->IsInEnvironment())
        entity->environment->followSystem->QueueChangedFollowCostCoordinate(*coordinate);
}

void ElementPitComponent::ConvertProjectilesInContact() {
    for (LevelEntity* other : entity->collisionComponent->EntitiesInContact(ObstacleType::Projectile))
        ConvertProjectile(*other);
}

// Gives the element of the pit to the projectile if the pit is switched on. A projectile that already has another
// element is converted only while the pit's effect is active, which begins one update after the pit is switched on.
void ElementPitComponent::ConvertProjectile(LevelEntity& other) {
    if (!entity->toggleComponent->isOn || !other.projectileComponent ||
        DestroyComponentExtensions::IsDestroyed(&other) || !EasingComponentExtensions::IsEasingIntoPosition(&other))
        return;
    const ElementalType pitType = entity->kind.elementalType;
    const ElementalType otherType = other.kind.elementalType;
    // On a fire pit that is switched on, a projectile without an element turns to fire at once, an
    // ice projectile only while isAffected is true, and a fire projectile is left alone.
    if (otherType == ElementalType::None || (otherType != pitType && _effect->isAffected))
        other.projectileComponent->ConvertToElementalType(pitType);
}

} // namespace warren
