/*
 * Runs an elemental effect on an entity from catching it to losing it or dying of it.
 * QueueAffectByEntity() stores a source, and the next SyncedUpdate() passes it to
 * AffectByEntity(), which shows the effect and queues it for touching entities. A harmful effect
 * is then timed by UpdateEffect() until a killer destroys the entity. Unaffect() ends the effect
 * and may look for a new source nearby. Derived classes vary this through GetTraits() and
 * overrides, while the functions at the end handle all four effects of an entity together.
 */
#include "simulation/entities/destruction/EffectComponent.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectContact.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>
#include <utility>

namespace warren {

using EffectComponentExtensions::GetEffectComponent;

namespace {

bool IsDead(const LevelEntity* entity) {
    return DestroyComponentExtensions::IsDestroyed(entity);
}

// Whether the other entity is about to recoil from the thrower. If so, it will be out of reach before the effect can
// spread to it.
bool IsThrownBackBy(const LevelEntity& thrower, const LevelEntity& other) {
    const MoveOperation* next = MovementComponentExtensions::QueuedMoveOperation(&other);
    return next && next->type == MoveOperation::Type::Recoil && next->mover == &thrower;
}

} // namespace

const Record<EffectComponent>& EffectComponent::Settings() {
    static const Record<EffectComponent> Fields = {
        Component::Settings(),
        {"isHurtByEffect", &EffectComponent::isHurtByEffect},
        {"shakeOnHurt", &EffectComponent::shakeOnHurt},
        {"isImmune", &EffectComponent::isImmune},
        {"affectOnStart", &EffectComponent::affectOnStart},
        {"affectOnContact", &EffectComponent::affectOnContact},
        {"affectOnDestroy", &EffectComponent::affectOnDestroy},
        {"displayImmuneMessage", &EffectComponent::displayImmuneMessage},
        {"displayAffectedMessage", &EffectComponent::displayAffectedMessage},
        {"isFlat", &EffectComponent::isFlat},
        {"effectDurationInTicks", &EffectComponent::effectDurationInTicks},
        {"affectSound", &EffectComponent::affectSound},
        {"effectLoopSound", &EffectComponent::effectLoopSound},
        {"unaffectSound", &EffectComponent::unaffectSound},
        {"destroySound", &EffectComponent::destroySound},
    };
    return Fields;
}

void EffectComponent::OnCreate() {
    // Keeps the rules as the template sets them, since affectOnStart can change during play.
    // OnPool() writes them back.
    _rulesOfTemplate = Rules();
    const auto affectInBuilder = [this] {
        if (entity->environment && entity->environment->isBuildMode)
            AffectOnStart();
    };
    // An entity with both kinds of animation gets the callback twice. The second call does
    // nothing, because AffectOnStart() skips an affected entity.
    if (entity->skeletonAnimationComponent)
        entity->skeletonAnimationComponent->onSpawnComplete.AddForever(affectInBuilder);
    if (entity->spriteAnimationComponent)
        entity->spriteAnimationComponent->onSpawnComplete.AddForever(affectInBuilder);
}

void EffectComponent::OnPool() {
    _queuedAffectByEntity = nullptr;
    _hasEffectElapsed = false;
    Rules() = _rulesOfTemplate;
    // Passes false, so that an entity on its way to the pool doesn't pick up a new effect from its
    // neighbours.
    if (isAffected)
        Unaffect(*entity, false);
}

void EffectComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    ApplyStartFeature();
}

void EffectComponent::ApplyStartFeature() {
    const auto& startFeature = GetTraits().startFeature;
    _hasStartFeature = startFeature && entity->tileObject->HasStartFeature(*startFeature);
    // This can only switch the rule on, which keeps a template that is affected from the start.
    // OnStartFeatureUpdated() switches it off.
    affectOnStart = affectOnStart || _hasStartFeature;
}

// In the builder, the effect begins after the spawn animation.
void EffectComponent::OnEnvironmentDidAdd(LevelEnvironment& environment) {
    const bool hasSpawn = entity->skeletonAnimationComponent || entity->spriteAnimationComponent;
    // If the level is still spawning, nothing happens yet; OnEnvironmentSpawnComplete() starts the
    // effect later.
    if (environment.IsSpawnComplete() && !(environment.isBuildMode && hasSpawn))
        AffectOnStart();
}

void EffectComponent::OnEnvironmentSpawnComplete(LevelEnvironment&) {
    AffectOnStart();
}

void EffectComponent::AffectOnStart() {
    // The entity acts as its own source. ShowEffect() and the charm effect recognise an effect
    // from the start by this.
    if (affectOnStart && !isAffected)
        AffectByEntity(*entity);
}

void EffectComponent::OnStartFeatureUpdated() {
    // Must be read before ApplyStartFeature() overwrites it.
    const bool hadStartFeature = _hasStartFeature;
    ApplyStartFeature();
    if (_hasStartFeature == hadStartFeature)
        return; // the player has changed a start feature that doesn't concern this effect
    // ApplyStartFeature() leaves an old true in place, so the rule is worked out afresh. If the
    // feature was removed and the template says false, it becomes false and the effect ends.
    affectOnStart = _hasStartFeature || _rulesOfTemplate.affectOnStart;
    if (affectOnStart)
        AffectOnStart();
    else if (isAffected)
        Unaffect(*entity, true);
}

const EffectComponent::Traits& EffectComponent::GetTraits() const {
    // Static because a reference is returned, which must stay valid after the call.
    static constexpr Traits None;
    return None;
}

void EffectComponent::QueueAffectByEntity(LevelEntity& other) {
    if (!IsActiveAndEnabled() || skipUpdates)
        return;
    // There is room for one source. The latest one wins, and queueing the same source again gives
    // no warning.
    if (_queuedAffectByEntity && _queuedAffectByEntity != &other) {
        LogWarning(*this, "Overriding to queue affect by " + other.entityName + " when already queued by " +
                              _queuedAffectByEntity->entityName);
    }
    _queuedAffectByEntity = &other;
    Wake();
}

bool EffectComponent::ShouldAffectByEntity(const LevelEntity& other) const {
    const EffectComponent* source = GetEffectComponent(&other, GetElementalType());
    // The order matters: the source is null if the other entity has no component for this element,
    // and the later checks use it.
    return source && IsCatching(*source, *this) && !IsShotOf(other, *entity) && !IsShieldedFromShot(*entity, other) &&
           DoEffectsReach(*entity, other, source->isFlat);
}

bool EffectComponent::ShouldAffectOnDestroy(const LevelEntity& destroyer) const {
    const EffectComponent* target = GetEffectComponent(&destroyer, GetElementalType());
    // HandOverEffects() relies on the check of the target and uses that component without testing
    // it again.
    return affectOnDestroy && isAffected && target && !target->isImmune && !IsDead(entity) && !IsDead(&destroyer);
}

void EffectComponent::SyncedUpdate(int, int timeScaledTicks) {
    // The queue is emptied before the effect is applied. A source queued during AffectByEntity()
    // therefore survives until the next update instead of being erased.
    if (LevelEntity* other = std::exchange(_queuedAffectByEntity, nullptr))
        AffectByEntity(*other);
    // An effect applied just above is already charged with the ticks of this update.
    if (isAffected && isHurtByEffect)
        UpdateEffect(timeScaledTicks);
}

void EffectComponent::AffectByEntity(LevelEntity& other) {
    // Another source doesn't restart the time of a running effect, and listeners hear nothing.
    if (isAffected)
        return;
    // Set before the effect spreads, so that neighbours that examine this entity as a source find
    // it affected.
    isAffected = true;
    Wake();
    timeScaledTicksSinceAffected = 0;
    ShowEffect(other);
    SpreadToTouchingEntities();
    onIsAffectedChanged.Raise(true, other);
}

void EffectComponent::SpreadToTouchingEntities() const {
    if (!entity->collisionComponent)
        return;
    for (const LevelEntity* other : entity->collisionComponent->EntitiesInContact()) {
        EffectComponent* effect = GetEffectComponent(other, GetElementalType());
        // Queueing makes the effect travel step by step. In a row of three, the first entity
        // queues it for the second, which queues it for the third only when its own update applies
        // it. Two touching entities thus can't call each other endlessly.
        if (effect && effect->ShouldAffectByEntity(*entity) && !IsThrownBackBy(*entity, *other))
            effect->QueueAffectByEntity(*entity);
    }
}

void EffectComponent::UpdateEffect(int timeScaledTicks) {
    timeScaledTicksSinceAffected += timeScaledTicks;
    // The flag makes the effect elapse once, although time goes on counting while the entity is
    // affected.
    if (_hasEffectElapsed || EffectTimeScaledTicksRemaining() > 0)
        return;
    _hasEffectElapsed = true;
    // A custom action replaces the default, so the entity isn't killed unless the action does it.
    if (onEffectFullyElapsedAction)
        onEffectFullyElapsedAction();
    else
        OnEffectFullyElapsed();
}

void EffectComponent::OnEffectFullyElapsed() {
    const std::string_view killerName = GetTraits().killerName;
    // An effect that names no killer runs out without harm, and so does any effect on an entity
    // that can't be destroyed.
    if (killerName.empty() || !entity->destroyComponent)
        return;
    LevelEntity* killer = entity->environment->AddLevelEntity(killerName, *NearestCoordinate(entity));
    if (!killer)
        return;
    // The killer was added at a coordinate of the level. This moves it to the exact centre of the
    // entity, which may be between two coordinates.
    killer->positionTracker->UpdatePosition(entity->WorldCenter());
    WillDestroyByKiller(*killer);
    Cues::PlaySound(*entity, destroySound);
    entity->destroyComponent->DestroyByEntity(*killer);
}

void EffectComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    if (isAffected)
        HideEffect();
    // Cleared before the search below, because CanBeAffected() and AffectByEntity() pass over an
    // effect that is still active.
    isAffected = false;
    timeScaledTicksSinceAffected = 0;

    if (checkTouchingEntitiesForEffects && !IsDead(entity)) {
        // A projectile that has just ended the effect is left out of the search. Otherwise, a
        // burning one that thaws an entity could also set it alight through the same contact.
        const bool isShot = other.GetObstacleType() == ObstacleType::Projectile;
        EffectComponentExtensions::QueueAffectByTouchingEntitiesIfNeeded(*entity, isShot ? &other : nullptr);
    }
    onIsAffectedChanged.Raise(false, other);
}

bool EffectComponent::WillBeAffected() const {
    // True only between joining a level and the end of its spawning. Charm uses this to know an
    // entity's side early.
    return affectOnStart && entity->environment && !entity->environment->IsSpawnComplete();
}

void EffectComponent::ShowEffect(const LevelEntity& other) const {
    // Effects that exist from the start are silent. But in the builder, the player hears an effect that was just added.
    const bool isBuilt = entity->environment && entity->environment->isBuildMode && !StartsAffectedByTemplate();
    const bool beginsLevel = &other == entity && !isBuilt;
    // A sound that suggests harm is kept for entities that the effect really hurts.
    if (!beginsLevel && (isHurtByEffect || !GetTraits().soundsHarmful))
        Cues::PlaySound(*entity, affectSound);
    Cues::Tell(Cue::Kind::LoopingSound, *entity, effectLoopSound);
    if (displayAffectedMessage)
        Cues::ShowMessage(*entity, GetTraits().messageTerm, GetElementalType());
    if (isHurtByEffect && shakeOnHurt)
        Cues::Tell(Cue::Kind::Shake, *entity, "hurt");
}

void EffectComponent::HideEffect() const {
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, effectLoopSound);
    // The loop ends in any case, but the closing sound is left out for dead entities and for those
    // returning to their pool.
    if (!IsDead(entity) && !entity->isPooling)
        Cues::PlaySound(*entity, unaffectSound);
}

void EffectComponent::DisplayImmuneMessageIfNeeded(const LevelEntity& other) const {
    const EffectComponent* source = GetEffectComponent(&other, GetElementalType());
    // The source must be affected and pass its effect on by contact; merely having the same
    // component isn't enough.
    if (isImmune && displayImmuneMessage && source && source->isAffected && source->affectOnContact)
        Cues::ShowMessage(*entity, "IMMUNE", GetElementalType());
}

// -- All effects of an entity

namespace EffectComponentExtensions {

namespace {

void QueueAffect(EffectComponent* effect, LevelEntity* source) {
    // FindSource() returns null for a missing effect component, so this check also protects the
    // call on `effect`.
    if (source)
        effect->QueueAffectByEntity(*source);
}

// Whether the entity can get any further effect. This quick check usually saves the search for touching entities, which
// would be needed each time a contact ends.
bool CanBeAffected(const LevelEntity& entity) {
    return std::ranges::any_of(EffectComponents(entity), [](const EffectComponent* effect) {
        return effect && !effect->isImmune && !effect->isAffected;
    });
}

// Returns the last touching entity that passes on the effect, or null.
LevelEntity* FindSource(const EffectComponent* effect, const std::vector<LevelEntity*>& touching,
                        const LevelEntity* ignoredEntity) {
    if (!effect)
        return nullptr;
    const auto source = std::find_if(touching.rbegin(), touching.rend(), [&](const LevelEntity* other) {
        return other != ignoredEntity && effect->ShouldAffectByEntity(*other);
    });
    return source == touching.rend() ? nullptr : *source;
}

} // namespace

EffectComponent* GetEffectComponent(const LevelEntity* entity, ElementalType elementalType) {
    if (!entity)
        return nullptr;
    switch (elementalType) {
    case ElementalType::Fire:
        return entity->burnableComponent;
    case ElementalType::Ice:
        return entity->freezableComponent;
    case ElementalType::Charm:
        return entity->charmableComponent;
    case ElementalType::Poison:
        return entity->poisonableComponent;
    default:
        return nullptr;
    }
}

std::array<EffectComponent*, 4> EffectComponents(const LevelEntity& entity) {
    // Slots are null for effects that the entity can't have, so callers must check each one.
    return {entity.burnableComponent, entity.freezableComponent, entity.charmableComponent, entity.poisonableComponent};
}

void QueueAffectByTouchingEntitiesIfNeeded(const LevelEntity& entity, const LevelEntity* ignoredEntity) {
    if (!entity.collisionComponent || !CanBeAffected(entity))
        return;
    const std::vector<LevelEntity*> touching = entity.collisionComponent->EntitiesInContact();
    LevelEntity* fire = FindSource(entity.burnableComponent, touching, ignoredEntity);
    LevelEntity* ice = FindSource(entity.freezableComponent, touching, ignoredEntity);
    // Fire and ice cancel out: an entity between a burning and a frozen neighbour gets neither.
    // Charm and poison are decided independently below.
    if (!(fire && ice)) {
        QueueAffect(entity.burnableComponent, fire);
        QueueAffect(entity.freezableComponent, ice);
    }
    QueueAffect(entity.charmableComponent, FindSource(entity.charmableComponent, touching, ignoredEntity));
    QueueAffect(entity.poisonableComponent, FindSource(entity.poisonableComponent, touching, ignoredEntity));
}

void ClearEffects(LevelEntity& entity, std::span<const EffectComponent* const> exceptComponents) {
    for (EffectComponent* effect : EffectComponents(entity)) {
        // Unaffect() is called with true, so a cleared effect can return in a later update if a
        // touching entity still passes it on.
        if (effect && effect->isAffected && std::ranges::find(exceptComponents, effect) == exceptComponents.end())
            effect->Unaffect(entity, true);
    }
}

} // namespace EffectComponentExtensions

} // namespace warren
