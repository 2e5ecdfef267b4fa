#pragma once

#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/LevelEntity.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Allows the entity to be destroyed. It then counts as dead immediately, but is visible until its
// death animation has ended.
class DestroyComponent : public EntityComponent, public ISyncedUpdatable {
public:
    static constexpr std::string_view DeathAnimationName = "death";

    std::string particleTemplateName = "DestroyParticles";
    std::string destroyDecalName;
    bool displayDust = false;
    bool shakeOnDestroy = false;
    std::string destroySound;

    // Names of entities that can destroy this one, and of entities that can't. If `allowedDestroyers` is empty, all
    // entities can, except the excluded ones.
    std::vector<std::string> allowedDestroyers;
    std::vector<std::string> excludedDestroyers;

    bool isDestroyed = false;

    // The entity that has destroyed this one. That entity may already have been reused for something else.
    LevelEntity* destroyer = nullptr;

    // Whether the entity was crushed between two others. Must be set before DestroyByEntity() is called.
    bool wasCrushed = false;

    // Where the particles start, in world units. If it is zero, they start at the centre of the entity.
    Vector2 destroyContactPoint;

    // Raised at the beginning of the destruction, and at its end, before the entity is removed. Listeners stay
    // when the entity is reused.
    LevelEntityEvent2 onWillDestroy;
    LevelEntityEvent2 onDidDestroy;

    static const Record<DestroyComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.destroyComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // Whether the other entity can destroy this one. DestroyByEntity() doesn't check this, so call this function first.
    virtual bool ShouldDestroyByEntity(const LevelEntity& other) const;
    bool ShouldDestroyByKind(std::string_view entityName) const;
    // Protects this entity from every entity with the name of `excludedDestroyer`. The protection ends when this entity
    // returns to its pool.
    void AddExcludedDestroyer(const LevelEntity& excludedDestroyer);
    virtual void DestroyByEntity(LevelEntity& other);

    // Like DestroyByEntity(), but the entity stays in the level until the caller calls
    // DestroySystem::EntityDidDestroy().
    void DestroyWithoutRemoval(LevelEntity& other);

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isDestroyed; }
    bool ShouldStopUpdates() override;

private:
    void BeginDestruction(LevelEntity& other);
    void HandOverEffects(LevelEntity& other) const;
    void CompleteDestruction();

    bool _shakesByDefault = false;
    size_t _excludedByDefault = 0; // number of `excludedDestroyers` in the template

    // Duration of the death animation. Empty if there is none.
    std::optional<int> _deathInTimeScaledTicks;

    bool _isRemovedByOther = false;
    int _timeScaledTicksSinceDestroy = 0;
    bool _hasCompletedDeathAnimation = false;
};

namespace DestroyComponentExtensions {

// False if the entity is null or can't be destroyed.
bool IsDestroyed(const LevelEntity* entity);

bool IsDestroyComponentEnabled(const LevelEntity* entity);

// Each function shows or plays a part of the entity's destruction.
void PlayDestroySoundIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);
void DisplayDestroyCloudsIfNeeded(const LevelEntity& entity);
void DisplayDestroyParticles(const LevelEntity& entity);
void DisplayDestroyDecal(const LevelEntity& entity);

} // namespace DestroyComponentExtensions

} // namespace warren
