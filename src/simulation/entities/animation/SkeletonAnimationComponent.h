#pragma once

#include "core/Direction.h"
#include "engine/AnimationState.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/animation/AnimationLength.h"
#include "simulation/entities/animation/AnimationTrack.h"

#include <optional>
#include <string_view>

namespace warren {

// What the figure of an entity plays, tick by tick, whether or not anybody sees it.
//
// Idling is the absence of a primary animation: how a figure breathes and blinks is up to its pictures.
class SkeletonAnimationComponent final : public EntityComponent,
                                         public IEnvironmentSetUpListener,
                                         public IPreSpawnSyncedUpdatable {
public:
    // By name, whichever way the figure faces.
    OrderedMap<AnimationLength> animations;

    // The entity is there at once.
    bool ignoreSpawn = false;

    // It keeps the last pose of its primary animation.
    bool ignoreIdle = false;

    // How much faster than its length the spawn animation is played.
    float spawnTimeScale = 2;

    // Where the figure was last turned to by an animation with a direction.
    Direction direction = Direction::None;

    bool isSpawning = false;
    Event<> onSpawnComplete; // once a life

    static const Record<SkeletonAnimationComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.skeletonAnimationComponent, this); }
    int PoolPriority() const override { return PoolPriority::SkeletonAnimationComponent; }
    void OnCreate() override;
    void OnUnpooled() override;
    void OnPool() override;
    void OnEnvironmentSetUpComplete() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return _timeScaledTicksUntilSpawnComplete <= 0 && _state->IsAtRest(); }

    // Null when the figure has no such animation. Can be asked of a template.
    const AnimationLength* FindAnimation(std::string_view name) const { return animations.Find(name); }

    AnimationState& State() { return *_state; }
    const AnimationState& State() const { return *_state; }

    void PlaySpawnAnimationThenIdle();
    // As if it were long over.
    void SkipSpawnAnimation();
    bool HasCompletedSpawn() const { return _hasCompletedSpawn; }
    // Ends the spawning, at once and only once.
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
