#pragma once

#include "simulation/entities/machines/TriggerComponent.h"

#include <string>

namespace warren {

// The fuse of a bomb: a push lights it, and at its end the bomb destroys itself, which makes it explode.
class BombTriggerComponent : public TriggerComponent {
public:
    int countdownAnimationDurationInTicks = 64;
    std::string fuseSound;

    static const Record<BombTriggerComponent>& Settings();

    void OnCreate() override;
    void OnPool() override;

    bool ShouldTriggerByEntity(const LevelEntity& other) const override;
    void TriggerByEntity(LevelEntity& other) override;

    // A lit bomb that freezes pauses, and goes on where it was when it thaws.
    void PauseCountdown();
    void PlayCountdown();

protected:
    void TriggerDidUpdate() override;

private:
    void StopFuseSound();

    bool _isFuseHeard = false;
};

} // namespace warren
