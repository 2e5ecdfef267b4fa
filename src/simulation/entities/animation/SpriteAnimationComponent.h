#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>
#include <string_view>

namespace warren {

// The animation of an entity that is displayed by sprites. Only the name and the start of the animation are stored,
// because a round never waits for its end.
class SpriteAnimationComponent final : public EntityComponent,
                                       public IEnvironmentSetUpListener,
                                       public IPreSpawnSyncedUpdatable {
public:
    struct Playing {
        std::string name; // empty before anything was played
        bool isLooping = false;
        int startTick = 0;
    };

    bool playSpawnAnimation = false;
    bool playIdleAnimation = false;
    std::string spawnAnimationOverride; // if empty, the animation "spawn" is used
    std::string idleAnimationOverride;  // if empty, the animation "idle" is used

    Event<> onSpawnComplete; // raised when the entity has spawned

    static const Record<SpriteAnimationComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.spriteAnimationComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;
    void OnEnvironmentSetUpComplete() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool ShouldStopUpdates() override { return _hasCompletedSpawn; }

    std::string_view SpawnAnimationName() const;
    std::string_view IdleAnimationName() const;

    const Playing& GetPlaying() const { return _playing; }
    void Play(std::string_view name, bool isLooping);
    // Ends the spawn animation immediately.
    void SkipSpawnAnimation();

private:
    void PlaySpawnAnimation();
    void OnSpawnComplete();

    Playing _playing;
    int _timeScaledTicksUntilSpawnComplete = 0;
    bool _hasCompletedSpawn = false;
};

namespace SpriteAnimationComponentExtensions {

// Does nothing if the entity has no sprites.
void SetSpriteAnimation(const LevelEntity& entity, std::string_view name, bool isLooping = false);

} // namespace SpriteAnimationComponentExtensions

} // namespace warren
