#pragma once

#include "simulation/entities/EntityComponent.h"

#include <cstdint>
#include <string>

namespace warren {

// Makes an effect of its entity: it shows itself once and removes itself from the level after some ticks. What it does
// meanwhile to others is up to the components beside it.
class OneOffComponent : public EntityComponent, public ISyncedUpdatable {
public:
    // How long the effect is there, in gameplay ticks at normal speed.
    int32_t durationInTicks = 0;

    std::string oneOffSound;

    static const Record<OneOffComponent>& Settings();

    // Before its first update, for what must be seen and heard at once.
    void Show();
    // It is neither seen nor heard in this life.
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
