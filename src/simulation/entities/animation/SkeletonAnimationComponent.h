#pragma once

#include "core/Direction.h"
#include "engine/AnimationState.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/animation/AnimationLength.h"
#include "simulation/entities/animation/AnimationTrack.h"

#include <optional>
#include <string_view>

namespace warren {

// Plays the animations of an entity tick by tick, even if it isn't displayed.
//
// An entity without a primary animation is idle. How it breathes and blinks then is up to the code that draws it.
class SkeletonAnimationComponent final : public EntityComponent,
                                         public IEnvironmentSetUpListener,
                                         public IPreSpawnSyncedUpdatable {
public:
    // The names have no direction: `run`, not `run_south`.
    OrderedMap<AnimationLength> animations;

    // Whether the entity appears without a spawn animation.
    bool ignoreSpawn = false;

    // If true, the entity keeps the last pose of its primary animation instead of idling.
    bool ignoreIdle = false;

    // The speed at which the spawn animation is played; 1 is normal.
    float spawnTimeScale = 2;

    // The last direction with which an animation was started.
    Direction direction = Direction::None;

    bool isSpawning = false;
    Event<> onSpawnComplete; // raised when the entity has spawned

    static const Record<SkeletonAnimationComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.skeletonAnimationComponent, this); }
    int PoolPriority() const override { return PoolPriority::SkeletonAnimationComponent; }
    void OnCreate() override;
    void OnUnpooled() override;
    void OnPool() override;
    void OnEnvironmentSetUpComplete() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return _timeScaledTicksUntilSpawnComplete <= 0 && _state->IsAtRest(); }

    // Null if there is no such animation. Can also be called on a template.
    const AnimationLength* FindAnimation(std::string_view name) const { return animations.Find(name); }

    AnimationState& State() { return *_state; }
    const AnimationState& State() const { return *_state; }

    void PlaySpawnAnimationThenIdle();
    // Jumps to the end of the spawn animation.
    void SkipSpawnAnimation();
    bool HasCompletedSpawn() const { return _hasCompletedSpawn; }
    // Ends the spawning immediately. Does nothing if it has already ended.
    void OnSpawnComplete();

    void PlayIdleAnimation();
    // Plays "celebrate" once, then idles.
    void PlayCelebrateAnimation();

    void SetTimeScale(float timeScale) { _state->timeScale = timeScale; }
    void SetTimeScale(AnimationTrack track, float timeScale);

private:
    void PlaySpawnAnimation();

    float _templateSpawnTimeScale = 0;
    std::optional<AnimationSet> _animationSet;
    std::optional<AnimationState> _state;
    int _timeScaledTicksUntilSpawnComplete = 0;
    bool _hasCompletedSpawn = false;
};

} // namespace warren
