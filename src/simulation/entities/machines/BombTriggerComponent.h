#pragma once

#include "simulation/entities/machines/TriggerComponent.h"

#include <string>

namespace warren {

// The fuse of a bomb. A push lights it. When it has burnt down, the bomb destroys itself and therefore explodes.
class BombTriggerComponent : public TriggerComponent {
public:
    int countdownAnimationDurationInTicks = 64;
    std::string fuseSound;

    static const Record<BombTriggerComponent>& Settings();

    void OnCreate() override;
    void OnPool() override;

    bool ShouldTriggerByEntity(const LevelEntity& other) const override;
    void TriggerByEntity(LevelEntity& other) override;

    // Freezing a lit bomb pauses its countdown, and thawing continues it.
    void PauseCountdown();
    void PlayCountdown();

protected:
    void TriggerDidUpdate() override;

private:
    void StopFuseSound();

    bool _isFuseHeard = false;
};

} // namespace warren
