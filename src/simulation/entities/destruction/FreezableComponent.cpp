/*
 * Adds to the general effect what is special about ice: it puts out fire, stops animations and
 * changes how the entity moves. AffectByEntity first settles the conflict with fire, and calls
 * Freeze only if the entity ends up affected. Unaffect leads to Thaw, which restores the movement.
 * _isAnimationFrozen links the two, so that Freeze doesn't run twice without a Thaw in between.
 */
#include "simulation/entities/destruction/FreezableComponent.h"

#include "engine/Record.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

FreezableComponent::FreezableComponent() {
    affectSound = "ice_start";
    unaffectSound = "ice_end";
}

const Record<FreezableComponent>& FreezableComponent::Settings() {
    static const Record<FreezableComponent> Fields = {
        EffectComponent::Settings(),
        {"freezesAnimation", &FreezableComponent::freezesAnimation},
    };
    return Fields;
}

const EffectComponent::Traits& FreezableComponent::GetTraits() const {
    // Static because the function returns a reference, which must stay valid after the call.
    static constexpr Traits Ice = {.elementalType = ElementalType::Ice,
                                   .messageTerm = "Effects/FROZEN",
                                   .killerName = "ice",
                                   .startFeature = StartFeature::Frozen};
    return Ice;
}

void FreezableComponent::AffectByEntity(LevelEntity& other) {
    // On a burning entity the ice is used up against the fire, and the base class isn't called. A
    // fire crown goes first: in that case only the crown is removed here, and Unaffect isn't
    // called directly.
    if (!BurnableComponentExtensions::IsBurning(entity))
        EffectComponent::AffectByEntity(other);
    else if (ItemInventoryComponentExtensions::HasCrown(entity, ElementalType::Fire))
        entity->itemInventoryComponent->RemoveCrown();
    else
        entity->burnableComponent->Unaffect(other, true);

    // isAffected can still be false here, for example when the ice was spent on fire. A second
    // Freeze would save the block's values as the original ones: a move duration of 8 would be
    // remembered as 4 and never come back.
    if (isAffected && freezesAnimation && !_isAnimationFrozen)
        Freeze();
}

void FreezableComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    EffectComponent::Unaffect(other, checkTouchingEntitiesForEffects);
    // Tests what was really done instead of freezesAnimation, because that rule may change while
    // the entity is frozen.
    if (_isAnimationFrozen)
        Thaw();
}

// Makes the entity slide like a block when it is pushed.
void FreezableComponent::Freeze() {
    SetAnimationFrozen(true);
    if (MovementComponent* movement = entity->movementComponent) {
        constexpr MoveComponentAttributes Block = {4, 4, EaseFunction::Linear, EaseFunction::Linear};
        // Must be saved before the next line overwrites them.
        _originalMoveComponentAttributes = MoveAttributesOf(*movement);
        SetMoveAttributes(*movement, Block);
    }
}

void FreezableComponent::Thaw() {
    SetAnimationFrozen(false);
    // Brings back the values from the moment of freezing, so changes made to them in the meantime
    // are lost.
    if (entity->movementComponent)
        SetMoveAttributes(*entity->movementComponent, _originalMoveComponentAttributes);
}

FreezableComponent::MoveComponentAttributes FreezableComponent::MoveAttributesOf(const MovementComponent& movement) {
    // Filled by position, so the order must match the fields of MoveComponentAttributes.
    return {movement.moveDurationInTicks, movement.recoilDurationInTicks, movement.moveEaseFunction,
            movement.recoilEaseFunction};
}

void FreezableComponent::SetMoveAttributes(MovementComponent& movement, const MoveComponentAttributes& attributes) {
    movement.moveDurationInTicks = attributes.moveDurationInTicks;
    movement.recoilDurationInTicks = attributes.recoilDurationInTicks;
    movement.moveEaseFunction = attributes.moveEaseFunction;
    movement.recoilEaseFunction = attributes.recoilEaseFunction;
}

void FreezableComponent::SetAnimationFrozen(bool isFrozen) {
    _isAnimationFrozen = isFrozen;
    if (entity->characterComponent)
        entity->characterComponent->SetStatus(isFrozen ? CharacterComponent::Status::Frozen
                                                       : CharacterComponent::Status::None);
    if (entity->skeletonAnimationComponent) {
        for (const auto& track : entity->skeletonAnimationComponent->State().Tracks()) {
            // Tracks can be null. The Freeze track keeps running, while the others stop at time
            // scale 0 and continue at 1. Only tracks that exist at this moment are changed.
            if (track && track->Track() != static_cast<int>(AnimationTrack::Freeze))
                track->timeScale = isFrozen ? 0 : 1;
        }
    }
}

namespace FreezableComponentExtensions {

bool IsAnimationFrozen(const LevelEntity* entity) {
    const FreezableComponent* freezable = entity ? entity->freezableComponent : nullptr;
    // Derived from the effect and its rule, so it is false for an entity that has the ice effect
    // but keeps moving.
    return freezable && freezable->isAffected && freezable->freezesAnimation;
}

} // namespace FreezableComponentExtensions

} // namespace warren
