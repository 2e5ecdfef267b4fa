/*
 * Advances an entity's skeleton animations in step with the simulation and decides when its
 * spawning is over. Unpooling or the end of level set-up leads to PlaySpawnAnimationThenIdle,
 * which starts a countdown; SyncedUpdate runs it down and calls OnSpawnComplete, which switches to
 * idling and raises onSpawnComplete. SkipSpawnAnimation reaches the same end early. OnCreate has
 * to run first, because it builds the animation state that the other methods use, and OnPool
 * resets the flags so that a reused entity can spawn again.
 */
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

#include "core/FloatExtensions.h"
#include "core/Logger.h"
#include "engine/Record.h"
#include "level/GameState.h"
#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

namespace {

// Whether the entity is still inside a container. Then it spawns only when it is released.
bool IsContained(const LevelEntity& entity) {
    // Without a game state or a level definition, the entity counts as not contained.
    const auto& gameState = entity.environment->gameState;
    return gameState && gameState->levelDefinition &&
           gameState->levelDefinition->ContainedTileObjectWithId(entity.Id());
}

// The animation data sets the moment of the landing through a named event; other events are
// ignored.
void TellLanding(const LevelEntity& entity, const AnimationEvent& event) {
    if (event.name != "spawn_landing")
        return;
    Cues::SpawnParticles(entity, "SpawnCloudParticles");
    Cues::PlaySound(entity, "landing_heavy");
}

// Warns about a spawn animation that would take longer than the time before the player may move.
void CheckSpawnDuration(const LevelEntity& entity, const TrackEntry& spawn) {
    constexpr int MaxTicks = 30;
    const int ticks = FloatExtensions::RoundToInt(spawn.Duration());
    if (ticks > MaxTicks)
        Logger::Warn("SkeletonAnimationComponent", "Entity's spawn duration is too long! " + entity.Description() +
                                                       " [" + spawn.Name() + ": " + std::to_string(ticks) +
                                                       "] [MAX: " + std::to_string(MaxTicks) + "]");
}

} // namespace

const Record<SkeletonAnimationComponent>& SkeletonAnimationComponent::Settings() {
    static const Record<SkeletonAnimationComponent> Fields = {
        Component::Settings(),
        {"animations", &SkeletonAnimationComponent::animations},
        {"ignoreSpawn", &SkeletonAnimationComponent::ignoreSpawn},
        {"ignoreIdle", &SkeletonAnimationComponent::ignoreIdle},
        {"spawnTimeScale", &SkeletonAnimationComponent::spawnTimeScale},
    };
    return Fields;
}

void SkeletonAnimationComponent::OnCreate() {
    // OnPool restores this value, because spawnTimeScale can be changed from outside while the
    // entity is in use.
    _templateSpawnTimeScale = spawnTimeScale;
    _animationSet.emplace(ToAnimations(animations));
    // The state is built from the animation set, so the set has to exist first.
    _state.emplace(*_animationSet);
    // IsIdle() is true while the state is at rest, so an entity has to be woken whenever a track
    // starts.
    _state->onStart.AddForever([this](TrackEntry&) { Wake(); });
}

void SkeletonAnimationComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // While the level is still being set up, the start is left to OnEnvironmentSetUpComplete.
    if (entity->environment && entity->environment->IsSetUpComplete() && !IsContained(*entity))
        PlaySpawnAnimationThenIdle();
}

void SkeletonAnimationComponent::OnPool() {
    _state->ClearTracks();
    _state->timeScale = 1;
    direction = Direction::None;
    spawnTimeScale = _templateSpawnTimeScale;
    isSpawning = false;
    // If this stayed true, OnSpawnComplete would return early after reuse, and onSpawnComplete
    // would not be raised again.
    _hasCompletedSpawn = false;
    _timeScaledTicksUntilSpawnComplete = 0;
}

void SkeletonAnimationComponent::OnEnvironmentSetUpComplete() {
    PlaySpawnAnimationThenIdle();
    // True only if a spawn animation was started and didn't complete at once, so the primary track
    // holds its entry here.
    if (isSpawning)
        CheckSpawnDuration(*entity, *_state->Current(static_cast<int>(AnimationTrack::Primary)));
}

void SkeletonAnimationComponent::PlaySpawnAnimationThenIdle() {
    Wake();
    const bool hasSpawn = FindAnimation("spawn") != nullptr;
    if (!ignoreSpawn && !hasSpawn)
        LogWarning(*this, "Missing spawn animation for " + entity->Description());
    if (!ignoreSpawn && hasSpawn)
        PlaySpawnAnimation();
    else
        _timeScaledTicksUntilSpawnComplete = 1; // completes in the next update, so that listeners can be added first
}

void SkeletonAnimationComponent::PlaySpawnAnimation() {
    // Has to be set before the end of this method, where OnSpawnComplete may already reset it.
    isSpawning = true;
    const auto entry = EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "spawn", false,
                                                                       entity->StartDirection());
    // Plays the animation faster during a round, because the player is waiting. The builder plays it at normal speed.
    entry->timeScale = entity->environment->isBuildMode ? 1 : spawnTimeScale;
    entry->onEvent.AddForever([this](TrackEntry&, const AnimationEvent& event) { TellLanding(*entity, event); });
    // The countdown has two units per animation tick, because SyncedUpdate advances the state by
    // half of timeScaledTicks. For example, a duration of 24 at time scale 2 gives 2 * 12 = 24
    // units, which is 12 updates of 2 units each.
    _timeScaledTicksUntilSpawnComplete = 2 * FloatExtensions::RoundToInt(entry->Duration() / entry->timeScale);

    // SyncedUpdate ignores a countdown of 0, so a spawn that rounds to nothing has to complete
    // here.
    if (_timeScaledTicksUntilSpawnComplete == 0)
        OnSpawnComplete();
}

// Jumps to the last pose of the spawn animation, because entities that don't idle keep it.
void SkeletonAnimationComponent::SkipSpawnAnimation() {
    if (isSpawning) {
        TrackEntry& spawn = *_state->Current(static_cast<int>(AnimationTrack::Primary));
        spawn.SetTime(spawn.Duration());
    }
    OnSpawnComplete();
}

void SkeletonAnimationComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (_timeScaledTicksUntilSpawnComplete > 0) {
        _timeScaledTicksUntilSpawnComplete -= timeScaledTicks;
        // The countdown can drop below 0 if an update brings more units than are left.
        if (_timeScaledTicksUntilSpawnComplete <= 0)
            OnSpawnComplete();
    }
    _state->Update(static_cast<float>(timeScaledTicks) * 0.5f);
}

void SkeletonAnimationComponent::OnSpawnComplete() {
    // Both the countdown and a skip can lead here, but the entity spawns only once per use.
    if (_hasCompletedSpawn)
        return;
    _hasCompletedSpawn = true;
    // After a skip the countdown may still be running, and IsIdle() would stay false until it
    // ended.
    _timeScaledTicksUntilSpawnComplete = 0;
    isSpawning = false;
    PlayIdleAnimation();
    if (FreezableComponentExtensions::IsAnimationFrozen(entity))
        entity->freezableComponent->SetAnimationFrozen(true);
    // Raised last, so listeners find the spawning finished, and an animation that they start isn't
    // cleared by PlayIdleAnimation.
    onSpawnComplete.Raise();
}

void SkeletonAnimationComponent::PlayIdleAnimation() {
    // Idling means that the primary track is empty. A destroyed entity keeps its current
    // animation.
    if (!ignoreIdle && !DestroyComponentExtensions::IsDestroyed(entity))
        _state->ClearTrack(static_cast<int>(AnimationTrack::Primary));
}

void SkeletonAnimationComponent::PlayCelebrateAnimation() {
    if (const auto entry =
            EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "celebrate"))
        entry->onComplete.AddForever([this](TrackEntry&) { PlayIdleAnimation(); });
}

void SkeletonAnimationComponent::SetTimeScale(AnimationTrack track, float timeScale) {
    // Changes only the entry that is current now; an empty track is left alone.
    if (const auto entry = _state->Current(static_cast<int>(track)))
        entry->timeScale = timeScale;
}

} // namespace warren
