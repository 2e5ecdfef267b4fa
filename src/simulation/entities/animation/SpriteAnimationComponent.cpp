/*
 * Keeps track of which sprite animation an entity shows and since when, and counts down to the end
 * of its spawning. OnUnpooled either starts the spawn animation with a countdown or completes the
 * spawning at once. SyncedUpdate runs the countdown down to OnSpawnComplete, which acts once per
 * use, raises onSpawnComplete and may start the idle loop.
 */
#include "simulation/entities/animation/SpriteAnimationComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const Record<SpriteAnimationComponent>& SpriteAnimationComponent::Settings() {
    static const Record<SpriteAnimationComponent> Fields = {
        Component::Settings(),
        {"playSpawnAnimation", &SpriteAnimationComponent::playSpawnAnimation},
        {"playIdleAnimation", &SpriteAnimationComponent::playIdleAnimation},
        {"spawnAnimationOverride", &SpriteAnimationComponent::spawnAnimationOverride},
        {"idleAnimationOverride", &SpriteAnimationComponent::idleAnimationOverride},
    };
    return Fields;
}

std::string_view SpriteAnimationComponent::SpawnAnimationName() const {
    // The view may point into the override string, so it must not be kept beyond a change of that
    // string.
    return spawnAnimationOverride.empty() ? std::string_view("spawn") : spawnAnimationOverride;
}

std::string_view SpriteAnimationComponent::IdleAnimationName() const {
    return idleAnimationOverride.empty() ? std::string_view("idle") : idleAnimationOverride;
}

void SpriteAnimationComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Without a spawn animation, onSpawnComplete is raised during this call, so listeners have to
    // be added before.
    if (playSpawnAnimation && entity->environment && entity->environment->IsSetUpComplete())
        PlaySpawnAnimation();
    else
        OnSpawnComplete();
}

void SpriteAnimationComponent::OnPool() {
    _playing = {};
    _timeScaledTicksUntilSpawnComplete = 0;
    // Has to be reset, because it also makes ShouldStopUpdates() true.
    _hasCompletedSpawn = false;
}

// Plays the spawn animation only for display: the entity has existed since the level was built.
void SpriteAnimationComponent::OnEnvironmentSetUpComplete() {
    if (playSpawnAnimation)
        Play(SpawnAnimationName(), false);
}

void SpriteAnimationComponent::SyncedUpdate(int, int timeScaledTicks) {
    _timeScaledTicksUntilSpawnComplete -= timeScaledTicks;
    if (_timeScaledTicksUntilSpawnComplete <= 0)
        OnSpawnComplete();
}

void SpriteAnimationComponent::Play(std::string_view name, bool isLooping) {
    _playing.name = name;
    _playing.isLooping = isLooping;
    // Playing the same name again restarts the animation from the current tick.
    _playing.startTick = entity->environment ? entity->environment->gameplayTick : 0;
}

void SpriteAnimationComponent::PlaySpawnAnimation() {
    Play(SpawnAnimationName(), false);
    // The countdown takes two units per tick of the constant, and four in the builder.
    _timeScaledTicksUntilSpawnComplete = 2 * LevelEnvironment::SpawnCompleteTick;
    if (entity->environment->isBuildMode) // the builder plays the animation at normal speed
        _timeScaledTicksUntilSpawnComplete *= 2;
}

void SpriteAnimationComponent::SkipSpawnAnimation() {
    // Once the spawning has ended, another animation such as the idle loop may be playing, and it
    // must stay.
    if (!_hasCompletedSpawn)
        _playing = {};
    OnSpawnComplete();
}

void SpriteAnimationComponent::OnSpawnComplete() {
    if (_hasCompletedSpawn)
        return;
    // Set before the event, so a listener that calls SkipSpawnAnimation doesn't raise it again.
    _hasCompletedSpawn = true;
    onSpawnComplete.Raise();
    // Replaces any animation that a listener has just started.
    if (playIdleAnimation)
        Play(IdleAnimationName(), true);
}

void SpriteAnimationComponentExtensions::SetSpriteAnimation(const LevelEntity& entity, std::string_view name,
                                                            bool isLooping) {
    if (entity.spriteAnimationComponent)
        entity.spriteAnimationComponent->Play(name, isLooping);
}

} // namespace warren
