/*
 * Takes an entity from its first fatal hit to its removal. DestroyByEntity() and
 * DestroyWithoutRemoval() both lead to BeginDestruction(), which marks the entity, tells the
 * listeners and the DestroySystem, and starts the death animation. CompleteDestruction() follows
 * at once if there is no such animation, or else from SyncedUpdate() when its time is up. Callers
 * must ask ShouldDestroyByEntity() first. OnPool() restores the state for the next use.
 */
#include "simulation/entities/destruction/DestroyComponent.h"

#include "engine/Record.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/ground/OffGroundComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

// An entity that is already destroyed fails this test, so its death can't begin twice if callers
// ask first.
bool CanBeDestroyed(const DestroyComponent& component) {
    return component.IsEnabled() && !component.skipUpdates && !component.isDestroyed;
}

} // namespace

const Record<DestroyComponent>& DestroyComponent::Settings() {
    static const Record<DestroyComponent> Fields = {
        Component::Settings(),
        {"particleTemplateName", &DestroyComponent::particleTemplateName},
        {"destroyDecalName", &DestroyComponent::destroyDecalName},
        {"displayDust", &DestroyComponent::displayDust},
        {"shakeOnDestroy", &DestroyComponent::shakeOnDestroy},
        {"destroySound", &DestroyComponent::destroySound},
        {"allowedDestroyers", &DestroyComponent::allowedDestroyers},
        {"excludedDestroyers", &DestroyComponent::excludedDestroyers},
    };
    return Fields;
}

void DestroyComponent::OnCreate() {
    _shakesByDefault = shakeOnDestroy;
    // The number is enough to restore the list later, because AddExcludedDestroyer() only appends.
    _excludedByDefault = excludedDestroyers.size();
    if (const SkeletonAnimationComponent* figure = entity->skeletonAnimationComponent) {
        // Each tick of the animation lasts two time-scaled ticks, so an animation of 30 ticks
        // gives 60.
        if (const AnimationLength* death = figure->FindAnimation(DeathAnimationName))
            _deathInTimeScaledTicks = 2 * death->ticks;
    }
}

void DestroyComponent::OnPool() {
    shakeOnDestroy = _shakesByDefault;
    // Cuts off the names added during play: with two in the template and one added, three shrink
    // back to two.
    excludedDestroyers.resize(_excludedByDefault);
    isDestroyed = false;
    destroyer = nullptr;
    wasCrushed = false;
    destroyContactPoint = {};
    _isRemovedByOther = false;
    _timeScaledTicksSinceDestroy = 0;
    _hasCompletedDeathAnimation = false;
}

bool DestroyComponent::ShouldDestroyByEntity(const LevelEntity& other) const {
    // For an entity that destroys itself, the lists of names don't matter.
    return &other == entity ? CanBeDestroyed(*this) : ShouldDestroyByKind(other.entityName);
}

bool DestroyComponent::ShouldDestroyByKind(std::string_view entityName) const {
    const auto lists = [entityName](const std::vector<std::string>& names) {
        return std::ranges::find(names, entityName) != names.end();
    };
    // Exclusion wins: a name in both lists can't destroy this entity.
    return CanBeDestroyed(*this) && (allowedDestroyers.empty() || lists(allowedDestroyers)) &&
           !lists(excludedDestroyers);
}

void DestroyComponent::AddExcludedDestroyer(const LevelEntity& excludedDestroyer) {
    excludedDestroyers.push_back(excludedDestroyer.entityName);
}

void DestroyComponent::DestroyByEntity(LevelEntity& other) {
    // Must be set before BeginDestruction(), which may already complete the destruction and read
    // this flag.
    _isRemovedByOther = false;
    BeginDestruction(other);
}

void DestroyComponent::DestroyWithoutRemoval(LevelEntity& other) {
    _isRemovedByOther = true;
    BeginDestruction(other);
}

// Marks the entity as destroyed before any listener runs, so that a chain of explosions can't destroy it again.
void DestroyComponent::BeginDestruction(LevelEntity& other) {
    // Must come before isDestroyed is set, because ShouldAffectOnDestroy() refuses to pass on the
    // effects of a dead entity.
    HandOverEffects(other);
    destroyer = &other;
    isDestroyed = true;
    // The component was idle until isDestroyed was set. It now needs updates to measure the death
    // animation.
    Wake();
    _timeScaledTicksSinceDestroy = 0;

    onWillDestroy.Raise(&other, *entity);
    entity->environment->destroySystem->EntityWillDestroy(other, *entity);
    // Tests whether there is a duration, not whether it is zero. An animation of zero ticks still
    // ends in SyncedUpdate().
    if (!_deathInTimeScaledTicks) {
        CompleteDestruction();
        return;
    }
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, DeathAnimationName, false,
                                                    MovementComponentExtensions::FacingDirection(*entity));
}

// Passes effects on to the destroyer: an entity that destroys a burning one catches fire.
void DestroyComponent::HandOverEffects(LevelEntity& other) const {
    for (const EffectComponent* effect : EffectComponentExtensions::EffectComponents(*entity)) {
        // ShouldAffectOnDestroy() has already made sure that the destroyer has this effect
        // component, so the result needs no null check. The effect is only queued and begins in
        // the destroyer's own update.
        if (effect && effect->ShouldAffectOnDestroy(other))
            EffectComponentExtensions::GetEffectComponent(&other, effect->GetElementalType())
                ->QueueAffectByEntity(*entity);
    }
}

void DestroyComponent::CompleteDestruction() {
    onDidDestroy.Raise(destroyer, *entity);
    // After DestroyWithoutRemoval(), the listeners are told as usual, but the removal is left to
    // the caller.
    if (!_isRemovedByOther)
        entity->environment->destroySystem->EntityDidDestroy(*destroyer, *entity);
}

void DestroyComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!isDestroyed)
        return;
    _timeScaledTicksSinceDestroy += timeScaledTicks;
    // Time also counts while the entity sinks, but completion waits for the sinking to end. If the
    // animation is over by then, the next update completes the destruction.
    if (!_hasCompletedDeathAnimation && !SinkableComponentExtensions::IsSinking(entity) &&
        _timeScaledTicksSinceDestroy >= *_deathInTimeScaledTicks) {
        // Keeps later updates from completing the destruction again while the entity remains in
        // the level.
        _hasCompletedDeathAnimation = true;
        CompleteDestruction();
    }
}

bool DestroyComponent::ShouldStopUpdates() {
    // Without a death animation there is nothing to measure. SyncedUpdate() reads the duration
    // unchecked, so it must not run for a destroyed entity that has none.
    return !_deathInTimeScaledTicks;
}

namespace DestroyComponentExtensions {

bool IsDestroyed(const LevelEntity* entity) {
    return entity && entity->destroyComponent && entity->destroyComponent->isDestroyed;
}

bool IsDestroyComponentEnabled(const LevelEntity* entity) {
    return entity && entity->destroyComponent && entity->destroyComponent->IsEnabled() && !entity->skipUpdates;
}

// Plays the destroy sound, except for objects that sink: they make the sound of sinking instead.
void PlayDestroySoundIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer) {
    const bool sinks =
        OffGroundComponentExtensions::IsOffGroundObject(&destroyer) && SinkableComponentExtensions::ShouldSink(&entity);
    // Characters are an exception and play their destroy sound even if they sink.
    if (entity.destroyComponent && (entity.characterComponent || !sinks))
        Cues::PlaySound(entity, entity.destroyComponent->destroySound);
}

void DisplayDestroyCloudsIfNeeded(const LevelEntity& entity) {
    if (entity.destroyComponent && entity.destroyComponent->displayDust)
        Cues::SpawnParticles(entity, "DestroyCloudParticles");
}

void DisplayDestroyParticles(const LevelEntity& entity) {
    if (const DestroyComponent* destroy = entity.destroyComponent) {
        const Vector2 contact = destroy->destroyContactPoint;
        Cues::Tell(Cue::Kind::Particles, entity, destroy->particleTemplateName,
                   contact == Vector2() ? entity.WorldCenter() : contact);
    }
}

void DisplayDestroyDecal(const LevelEntity& entity) {
    if (entity.destroyComponent)
        Cues::Tell(Cue::Kind::Decal, entity, entity.destroyComponent->destroyDecalName);
}

} // namespace DestroyComponentExtensions

} // namespace warren
