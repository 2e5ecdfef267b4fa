#pragma once

#include "simulation/entities/EntityComponent.h"

#include <cstdint>
#include <string>

namespace warren {

// Displays an effect once, and removes its entity from the level after some ticks. What the entity does to others
// during that time depends on its other components.
class OneOffComponent : public EntityComponent, public ISyncedUpdatable {
public:
    // How long the entity exists, in gameplay ticks at normal speed.
    int32_t durationInTicks = 0;

    std::string oneOffSound;

    static const Record<OneOffComponent>& Settings();

    // Shows the effect immediately, instead of in the first update.
    void Show();
    // Prevents the effect from being shown and heard.
    void Hide() { _isShown = true; }

    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

protected:
    virtual void Start() = 0;

private:
    bool _isShown = false;
    bool _hasStarted = false;
    int _timeScaledTicksSinceStart = 0;
};

class OneOffAnimationComponent final : public OneOffComponent {
public:
    std::string animationName;

    static const Record<OneOffAnimationComponent>& Settings();

protected:
    void Start() override;
};

class OneOffParticleComponent final : public OneOffComponent {
public:
    std::string particles;

    static const Record<OneOffParticleComponent>& Settings();

protected:
    void Start() override;
};

} // namespace warren
