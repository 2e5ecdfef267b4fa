/*
 * Shows a sound and an effect once, then removes the entity from the level. The first
 * SyncedUpdate() calls Show(), which plays the sound and leaves the effect to Start() of the
 * derived type; later updates add up time until the end. OnPool() resets this state for the next
 * use.
 */
#include "simulation/entities/animation/OneOffComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"

#include <utility>

namespace warren {

const Record<OneOffComponent>& OneOffComponent::Settings() {
    static const Record<OneOffComponent> Fields = {
        Component::Settings(),
        {"durationInTicks", &OneOffComponent::durationInTicks, Field::Required},
        {"oneOffSound", &OneOffComponent::oneOffSound},
    };
    return Fields;
}

void OneOffComponent::Show() {
    // Sets the flag and tests its old value in one step, so an earlier call of Show() keeps the
    // first update from repeating the effect.
    if (std::exchange(_isShown, true))
        return;
    Cues::PlaySound(*entity, oneOffSound);
    Start();
}

void OneOffComponent::OnPool() {
    _isShown = false;
    _hasStarted = false;
    _timeScaledTicksSinceStart = 0;
}

void OneOffComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!_hasStarted) {
        _hasStarted = true;
        Show();
        return;
    }
    _timeScaledTicksSinceStart += timeScaledTicks;
    // With a duration of 30, the sum must reach 60. If each update adds 2, that takes 30 updates
    // after the first, which adds nothing.
    if (_timeScaledTicksSinceStart >= 2 * durationInTicks)
        entity->environment->RemoveEntity(*entity);
}

const Record<OneOffAnimationComponent>& OneOffAnimationComponent::Settings() {
    static const Record<OneOffAnimationComponent> Fields = {
        OneOffComponent::Settings(),
        {"animationName", &OneOffAnimationComponent::animationName},
    };
    return Fields;
}

void OneOffAnimationComponent::Start() {
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, animationName);
}

const Record<OneOffParticleComponent>& OneOffParticleComponent::Settings() {
    static const Record<OneOffParticleComponent> Fields = {
        OneOffComponent::Settings(),
        {"particles", &OneOffParticleComponent::particles},
    };
    return Fields;
}

void OneOffParticleComponent::Start() {
    Cues::SpawnParticles(*entity, particles);
}

} // namespace warren
