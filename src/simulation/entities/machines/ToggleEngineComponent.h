#pragma once

#include "core/Direction.h"
#include "simulation/entities/EntityComponent.h"

#include <memory>
#include <string>
#include <string_view>

namespace warren {

class TrackEntry;

// Makes its entity toggle itself at regular intervals, and times the animations between on and off.
class ToggleEngineComponent : public EntityComponent, public ISyncedUpdatable, public IStartFeatureOption {
public:
    enum class State { None, AnimatingOn, On, AnimatingOff, Off };

    // Whether the engine is stopped at the start of a level if a switch is linked to it.
    bool disableIfLinked = true;

    int intervalDurationInTicks = 48;
    std::string engineOnSound;
    std::string engineOffSound;

    State state = State::None;
    int timeScaledTicksUntilToggle = 0;
    int animationTimeScaledTick = 0;
    int animationTimeScaledTicksRemaining = 0;

    static const Record<ToggleEngineComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.toggleEngineComponent, this); }
    // Makes OnUnpooled() run after that of EngineComponent, which sets the interval.
    int PoolPriority() const override { return PoolPriority::ToggleEngineComponent; }
    void OnPool() override;
    void OnUnpooled() override;
    void OnStartFeatureUpdated() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_engineEnabled && !IsAnimating(); }

    bool IsAnimating() const;
    bool EngineEnabled() const { return _engineEnabled; }

    // Starts or stops the engine. If `resetsProgress` is true, a newly started engine toggles in its next update.
    void SetEngineEnabled(bool isEnabled, bool resetsProgress);

    // Both functions start the animation to the new state, and restart the countdown to the next toggle. If another
    // animation is still running, the new one starts at the matching point. They return null if the entity has no such
    // animation.
    std::shared_ptr<TrackEntry> AnimateOn(std::string_view animationName, Direction direction = Direction::None);
    std::shared_ptr<TrackEntry> AnimateOff(std::string_view animationName, Direction direction = Direction::None);

private:
    void UpdateAnimation(int timeScaledTicks);
    std::shared_ptr<TrackEntry> Animate(State newState, std::string_view animationName, Direction direction);

    bool _engineEnabled = false;
};

} // namespace warren
