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

// Settings of an effect that may change while the entity is in use. They are reset to the template's values afterwards.
struct EffectRules {
    // If false, the effect is only visible. It does no harm, and never ends by itself.
    bool isHurtByEffect = true;
    bool shakeOnHurt = false; // whether the camera shakes when a harmful effect begins
    bool isImmune = false;
    bool affectOnStart = false;
    bool affectOnContact = true;

    // Whether the effect passes on to the entity that destroys this one.
    bool affectOnDestroy = false;

    // Whether ice freezes the entity. False if the entity only wears an ice crown.
    bool freezesAnimation = true;

    bool displayImmuneMessage = false;
    bool displayAffectedMessage = false; // off by default: messages over all burning entities would hide the level
};

// The effect of fire, ice, charm or poison on an entity: how it begins, spreads, does harm and ends.
//
// An effect is queued with the entity that causes it, and begins with the component's next update. A harmful effect
// counts ticks from then on, and destroys the entity at the end.
class EffectComponent : public EntityComponent,
                        public ISyncedUpdatable,
                        public IEnvironmentAddListener,
                        public IEnvironmentSpawnListener,
                        public IStartFeatureOption,
                        public EffectRules {
public:
    // The constant properties of each effect.
    struct Traits {
        ElementalType elementalType = ElementalType::None;
        std::string_view messageTerm;
        std::string_view killerName = {}; // name of the entity that destroys the affected one
        std::optional<StartFeature> startFeature = {};
        bool soundsHarmful = false; // if true, `affectSound` is not played for harmless effects
    };

    bool isAffected = false;

    // Whether this effect spreads between raised and flat entities only if they stand on the same ground.
    bool isFlat = false;

    int effectDurationInTicks = 32;
    int timeScaledTicksSinceAffected = 0;

    std::string affectSound; // not played if the entity has the effect from the start
    std::string effectLoopSound;
    std::string unaffectSound;
    std::string destroySound;

    // Arguments: whether the entity is affected now, and the entity that caused the change.
    Event<bool, LevelEntity&> onIsAffectedChanged;

    // Called at the end of the effect, instead of destroying the entity. Set once, when the entity is created.
    std::function<void()> onEffectFullyElapsedAction;

    // All rules together, to save and restore them.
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

    // Starts the effect in the next update. If this is called several times before that, only the last call counts.
    // Does nothing if the component is disabled or skips its updates.
    void QueueAffectByEntity(LevelEntity& other);

    // Whether this entity gets the effect when it touches the other one.
    virtual bool ShouldAffectByEntity(const LevelEntity& other) const;
    bool ShouldAffectOnDestroy(const LevelEntity& destroyer) const;

    // Both functions take effect immediately.
    virtual void AffectByEntity(LevelEntity& other);
    virtual void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects);

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_queuedAffectByEntity && !(isAffected && isHurtByEffect); }

    // Whether the entity will be affected as soon as the level has spawned.
    bool WillBeAffected() const;
    // Whether every entity of this kind starts with the effect, whatever the level says.
    bool StartsAffectedByTemplate() const { return _rulesOfTemplate.affectOnStart; }
    int EffectTimeScaledTicksRemaining() const { return 2 * effectDurationInTicks - timeScaledTicksSinceAffected; }

    void DisplayImmuneMessageIfNeeded(const LevelEntity& other) const;

protected:
    // Called when the effect is about to destroy this entity. The argument is the new entity that does so, for example
    // a fire.
    virtual void WillDestroyByKiller(LevelEntity&) const {}

private:
    void ApplyStartFeature();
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

// Null if the entity can't be affected by that element.
EffectComponent* GetEffectComponent(const LevelEntity* entity, ElementalType elementalType);

// The entity's fire, ice, charm and poison effects, in this order. Effects that the entity can't have are null.
std::array<EffectComponent*, 4> EffectComponents(const LevelEntity& entity);

// Gives the entity the effects of everything that it touches, except that fire and ice cancel each other out.
void QueueAffectByTouchingEntitiesIfNeeded(const LevelEntity& entity, const LevelEntity* ignoredEntity);

void ClearEffects(LevelEntity& entity, std::span<const EffectComponent* const> exceptComponents = {});

} // namespace EffectComponentExtensions

} // namespace warren
