#pragma once

#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/LevelEntity.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Lets the entity die: at once for the rules of the level, and for the eye when its death animation has ended.
class DestroyComponent : public EntityComponent, public ISyncedUpdatable {
public:
    static constexpr std::string_view DeathAnimationName = "death";

    std::string particleTemplateName = "DestroyParticles";
    std::string destroyDecalName;
    bool displayDust = false;
    bool shakeOnDestroy = false;
    std::string destroySound;

    // Names of entities. When some are allowed, no others may destroy this one.
    std::vector<std::string> allowedDestroyers;
    std::vector<std::string> excludedDestroyers;

    bool isDestroyed = false;

    // May have ended its life meanwhile.
    LevelEntity* destroyer = nullptr;

    // Between two others. Whoever crushes sets it before destroying.
    bool wasCrushed = false;

    // Where the particles start, in the world; the centre of the entity when it is zero.
    Vector2 destroyContactPoint;

    // When the destruction begins, and when the entity is gone but for its removal. Listeners stay over all lives of
    // the entity.
    LevelEntityEvent2 onWillDestroy;
    LevelEntityEvent2 onDidDestroy;

    static const Record<DestroyComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.destroyComponent, this); }
    void OnCreate() override;
    void OnPool() override;

    // To be asked before DestroyByEntity, which does as it is told.
    virtual bool ShouldDestroyByEntity(const LevelEntity& other) const;
    bool ShouldDestroyByKind(std::string_view entityName) const;
    // Until the end of this entity's life.
    void AddExcludedDestroyer(const LevelEntity& excludedDestroyer);
    virtual void DestroyByEntity(LevelEntity& other);

    // As above, but the entity stays in the level until the caller tells DestroySystem::EntityDidDestroy.
    void DestroyWithoutRemoval(LevelEntity& other);

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isDestroyed; }
    bool ShouldStopUpdates() override;

private:
    void BeginDestruction(LevelEntity& other);
    void HandOverEffects(LevelEntity& other) const;
    void CompleteDestruction();

    bool _shakesByDefault = false;
    size_t _excludedByDefault = 0; // the first so many of `excludedDestroyers`

    // None without a death animation.
    std::optional<int> _deathInTimeScaledTicks;

    bool _isRemovedByOther = false;
    int _timeScaledTicksSinceDestroy = 0;
    bool _hasCompletedDeathAnimation = false;
};

namespace DestroyComponentExtensions {

// An entity that can't be destroyed never is.
bool IsDestroyed(const LevelEntity* entity);

bool IsDestroyComponentEnabled(const LevelEntity* entity);

// What is seen and heard of a destruction.
void PlayDestroySoundIfNeeded(const LevelEntity& entity, const LevelEntity& destroyer);
void DisplayDestroyCloudsIfNeeded(const LevelEntity& entity);
void DisplayDestroyParticles(const LevelEntity& entity);
void DisplayDestroyDecal(const LevelEntity& entity);

} // namespace DestroyComponentExtensions

} // namespace warren
