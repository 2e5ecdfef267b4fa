/*
 * Decides when potions take effect on a character and carries them out. The land potion is used by
 * a caller, who asks CanUseLandPotion() and then calls UseLandPotionAtPosition() to create ground
 * and make it the character's landing. The charm potion works by contact: the collision callback
 * leads to AttemptCharmPotion(), where the other entity's potion charms this character.
 */
#include "simulation/entities/ground/CharacterComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

namespace {

constexpr std::string_view LandPotion = "potion_land";
constexpr std::string_view CharmPotion = "potion_charm";

// An entity without an inventory gives null, just like a missing item, so callers need only one
// check.
ItemComponent* FindItem(const LevelEntity& entity, std::string_view name) {
    return entity.itemInventoryComponent ? entity.itemInventoryComponent->ItemWithName(name) : nullptr;
}

} // namespace

const Record<CharacterComponent>& CharacterComponent::Settings() {
    static const Record<CharacterComponent> Fields = {
        Component::Settings(),
        {"canPickUpItems", &CharacterComponent::canPickUpItems},
        {"allowRotation", &CharacterComponent::allowRotation},
    };
    return Fields;
}

void CharacterComponent::OnCreate() {
    entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) { AttemptCharmPotion(other); });
}

bool CharacterComponent::CanUseLandPotion() const {
    if (!FindItem(*entity, LandPotion))
        return false;
    // During a step, the planned landing counts and not the present one: a character that still
    // stands on ground but is stepping off it may already use the potion.
    if (const MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(entity))
        return operation->IsProjectedOffLand();
    return !MovementComponentExtensions::CurrentLandingEntity(entity);
}

void CharacterComponent::UseLandPotionAtPosition(Vector2 position) {
    // The item is dereferenced unchecked, so CanUseLandPotion() must have returned true. UseItem()
    // has already run if no ground entity can be unpooled below.
    entity->itemInventoryComponent->UseItem(*FindItem(*entity, LandPotion), position);

    LevelEnvironment& environment = *entity->environment;
    LevelEntity* ground = environment.entityPool->UnpoolEntity("ground_potion", &environment);
    if (!ground)
        return;
    // Coordinate and position are set before AddLevelEntity(), so the ground enters the
    // environment in its place.
    ground->tileObject->startCoordinate = LevelEnvironment::CoordinateAt(position);
    ground->positionTracker->UpdatePosition(position);
    environment.AddLevelEntity(*ground);
    EasingComponentExtensions::QueueEaseIntoCoordinate(*ground, ground->tileObject->startCoordinate);
    ground->floatableComponent->Depress();

    const MoveLanding landing = {ground->WorldCenter(), ground};
    // In mid-step, the new ground becomes the target of that step. Otherwise the character lands
    // on it at once.
    if (MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(entity))
        operation->projectedLanding = landing;
    else
        entity->movementComponent->SetCurrentLanding(landing);
}

// Both sides need a charmable component: this one must be neither immune nor affected, and the
// other's decides whether the two are enemies.
bool CharacterComponent::CanBeCharmedByEntity(const LevelEntity& other) const {
    const CharmableComponent* charmable = entity->charmableComponent;
    return charmable && !charmable->isImmune && !charmable->isAffected &&
           !FreezableComponentExtensions::IsAnimationFrozen(entity) && other.charmableComponent &&
           other.charmableComponent->IsEnemy(entity) && !DestroyComponentExtensions::IsDestroyed(entity) &&
           !DestroyComponentExtensions::IsDestroyed(&other);
}

void CharacterComponent::AttemptCharmPotion(LevelEntity& other) {
    ItemComponent* potion = FindItem(other, CharmPotion);
    if (!potion || !CanBeCharmedByEntity(other))
        return;
    // Used only after all checks have passed, so touching an immune or already charmed character
    // doesn't cost the potion.
    other.itemInventoryComponent->UseItem(*potion, entity->WorldCenter());
    entity->charmableComponent->QueueAffectByEntity(other);
}

} // namespace warren
