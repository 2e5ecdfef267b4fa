/*
 * Drives an entity that switches itself on and off, using a countdown in time-scaled ticks, of
 * which a setting of one tick makes two. When the countdown runs out, SyncedUpdate() doesn't
 * change the state but asks the toggle system for a toggle. AnimateOn() and AnimateOff() enter an
 * animating state and refill the countdown, and UpdateAnimation() settles the state at On or Off
 * once the animation's time is over. Stopping the engine freezes the countdown but lets a running
 * animation finish.
 */
#include "simulation/entities/machines/ToggleEngineComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"

namespace warren {

const Record<ToggleEngineComponent>& ToggleEngineComponent::Settings() {
    static const Record<ToggleEngineComponent> Fields = {
        Component::Settings(),
        {"disableIfLinked", &ToggleEngineComponent::disableIfLinked},
        {"intervalDurationInTicks", &ToggleEngineComponent::intervalDurationInTicks},
        {"engineOnSound", &ToggleEngineComponent::engineOnSound},
        {"engineOffSound", &ToggleEngineComponent::engineOffSound},
    };
    return Fields;
}

void ToggleEngineComponent::OnPool() {
    state = State::None;
    timeScaledTicksUntilToggle = 0;
    animationTimeScaledTick = 0;
    animationTimeScaledTicksRemaining = 0;
    _engineEnabled = false;
}

void ToggleEngineComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    _engineEnabled = !entity->tileObject->BeginsInEngineOffState();
    // The first interval is one tick longer than later ones: with the default of 48 ticks it
    // starts at 2 * 49 = 98, while Animate() sets 96.
    timeScaledTicksUntilToggle = 2 * (intervalDurationInTicks + 1);
    state = entity->StartsOn() ? State::On : State::Off;
}

void ToggleEngineComponent::OnStartFeatureUpdated() {
    SetEngineEnabled(!entity->tileObject->BeginsInEngineOffState(), true);
}

// Requests a toggle when the countdown has ended. Animate() restarts the countdown when the toggle is carried out.
void ToggleEngineComponent::SyncedUpdate(int, int timeScaledTicks) {
    // Runs before the engine check, so an animation that has begun still reaches its final state
    // after the engine stops.
    if (IsAnimating())
        UpdateAnimation(timeScaledTicks);
    if (!_engineEnabled)
        return;
    timeScaledTicksUntilToggle -= timeScaledTicks;
    // The countdown isn't refilled here, so while the engine runs the request is repeated in each
    // update until Animate() is called.
    if (timeScaledTicksUntilToggle <= 0)
        entity->environment->toggleSystem->QueueToggle(*entity, *entity);
}

void ToggleEngineComponent::UpdateAnimation(int timeScaledTicks) {
    animationTimeScaledTick += timeScaledTicks;
    animationTimeScaledTicksRemaining -= timeScaledTicks;
    if (animationTimeScaledTicksRemaining <= 0)
        state = state == State::AnimatingOn ? State::On : State::Off;
}

bool ToggleEngineComponent::IsAnimating() const {
    return animationTimeScaledTicksRemaining > 0 && (state == State::AnimatingOn || state == State::AnimatingOff);
}

void ToggleEngineComponent::SetEngineEnabled(bool isEnabled, bool resetsProgress) {
    // Without a change there is no sound, and the countdown is kept even if `resetsProgress` is
    // true.
    if (isEnabled == _engineEnabled)
        return;
    _engineEnabled = isEnabled;
    Wake();
    Cues::PlaySound(*entity, isEnabled ? engineOnSound : engineOffSound);
    if (resetsProgress)
        timeScaledTicksUntilToggle = 0;
}

std::shared_ptr<TrackEntry> ToggleEngineComponent::AnimateOn(std::string_view animationName, Direction direction) {
    return Animate(State::AnimatingOn, animationName, direction);
}

std::shared_ptr<TrackEntry> ToggleEngineComponent::AnimateOff(std::string_view animationName, Direction direction) {
    return Animate(State::AnimatingOff, animationName, direction);
}

std::shared_ptr<TrackEntry> ToggleEngineComponent::Animate(State newState, std::string_view animationName,
                                                           Direction direction) {
    state = newState;
    Wake();
    animationTimeScaledTick = 0;
    animationTimeScaledTicksRemaining = 2 * EntityAnimationExtensions::AnimationDurationInTicks(*entity, animationName);
    timeScaledTicksUntilToggle = 2 * intervalDurationInTicks;

    // Must be read before the new animation replaces the entry. If an animation of 1.0 seconds is
    // interrupted at 0.3, the new one starts at 0.7.
    const auto interrupted = EntityAnimationExtensions::CurrentTrackEntry(*entity, AnimationTrack::Primary);
    const float timeLeft = interrupted ? interrupted->Duration() - interrupted->Time() : 0;
    auto animation = EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, animationName,
                                                                     false, direction);
    if (animation)
        animation->SetTime(timeLeft);
    return animation;
}

} // namespace warren
