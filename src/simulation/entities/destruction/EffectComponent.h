#pragma once

#include "engine/Event.h"
#include "level/StartFeature.h"
#include "level/TileObjectKind.h"
#include "simulation/entities/EntityComponent.h"

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace warren {

// What others may change during the life of an entity; the next life begins with the values of the template.
struct EffectRules {
    // A harmless effect shows, but never ends by itself.
    bool isHurtByEffect = true;
    bool shakeOnHurt = false; // the camera, when a harmful effect begins
    bool isImmune = false;
    bool affectOnStart = false;
    bool affectOnContact = true;

    // Passes the effect to whoever destroys the entity.
    bool affectOnDestroy = false;

    // Ice that doesn't is only worn.
    bool freezesAnimation = true;

    bool displayImmuneMessage = false;
    bool displayAffectedMessage = false; // bubbles over everything that burns would hide the level
};

// Fire, ice, charm or poison on an entity: how it comes, spreads, hurts and goes.
//
// An effect is queued with the entity that causes it and begins with the component's next update. One that hurts counts
// its ticks from then on and kills at the end.
class EffectComponent : public EntityComponent,
                        public ISyncedUpdatable,
                        public IEnvironmentAddListener,
                        public IEnvironmentSpawnListener,
                        public IStartFeatureOption,
                        public EffectRules {
public:
    // What makes one effect another.
    struct Traits {
        ElementalType elementalType = ElementalType::None;
        std::string_view messageTerm;
        std::string_view killerName = {}; // the entity that destroys what the effect has worn down
        std::optional<StartFeature> startFeature = {};
        bool soundsHarmful = false; // so that a harmless one begins in silence
    };

    bool isAffected = false;

    // Whether this effect spreads between raised and flat entities only where they share ground.
    bool isFlat = false;

    int effectDurationInTicks = 32;
    int timeScaledTicksSinceAffected = 0;

    std::string affectSound; // not for what begins the level with the effect
    std::string effectLoopSound;
    std::string unaffectSound;
    std::string destroySound;

    // Whether the entity is affected now, and by whom that changed.
    Event<bool, LevelEntity&> onIsAffectedChanged;

    // What the end of the effect does instead of destroying the entity. Set once, when the entity is created.
    std::function<void()> onEffectFullyElapsedAction;

    // As a whole, to be kept and restored.
    EffectRules& Rules() { return *this; }

    static const Record<EffectComponent>& Settings();

    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;
    void OnStartFeatureUpdated() override;

    virtual const Traits& GetTraits() const;
    ElementalType GetElementalType() const { return GetTraits().elementalType; }

    // The last one queued before the update counts. Nothing for a component that is disabled or passed over.
    void QueueAffectByEntity(LevelEntity& other);

    // Whether a contact with the other passes its effect on to this entity.
    virtual bool ShouldAffectByEntity(const LevelEntity& other) const;
    bool ShouldAffectOnDestroy(const LevelEntity& destroyer) const;

    // At once.
    virtual void AffectByEntity(LevelEntity& other);
    virtual void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects);

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_queuedAffectByEntity && !(isAffected && isHurtByEffect); }

    // The entity starts affected, but the level is still spawning.
    bool WillBeAffected() const;
    // Whatever the level says of this one entity.
    bool StartsAffectedByTemplate() const { return _rulesOfTemplate.affectOnStart; }
    int EffectTimeScaledTicksRemaining() const { return 2 * effectDurationInTicks - timeScaledTicksSinceAffected; }

    void DisplayImmuneMessageIfNeeded(const LevelEntity& other) const;

protected:
    // The effect has run its time, and the entity that destroys this one has come into the level.
    virtual void WillDestroyByKiller(LevelEntity&) const {}

private:
    void TakeStartFeature();
    void AffectOnStart();
    void SpreadToTouchingEntities() const;
    void UpdateEffect(int timeScaledTicks);
    void OnEffectFullyElapsed();

    void ShowEffect(const LevelEntity& other) const;
    void HideEffect() const;

    EffectRules _rulesOfTemplate;
    LevelEntity* _queuedAffectByEntity = nullptr;
    bool _hasEffectElapsed = false;
    bool _hasStartFeature = false;
};

namespace EffectComponentExtensions {

// Null when the entity has none of that element.
EffectComponent* GetEffectComponent(const LevelEntity* entity, ElementalType elementalType);

// In a fixed order: fire, ice, charm, poison. Null where the entity has none.
std::array<EffectComponent*, 4> EffectComponents(const LevelEntity& entity);

// What the entity touches passes its effects on, except that fire and ice together cancel out.
void QueueAffectByTouchingEntitiesIfNeeded(const LevelEntity& entity, const LevelEntity* ignoredEntity);

void ClearEffects(LevelEntity& entity, std::span<const EffectComponent* const> exceptComponents = {});

} // namespace EffectComponentExtensions

} // namespace warren
