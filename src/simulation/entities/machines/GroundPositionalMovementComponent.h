#pragma once

#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <string>

namespace warren {

// Moves ground together with the other grounds of its group: they start, turn and stop as one.
class GroundPositionalMovementComponent : public PositionalMovementComponent {
public:
    std::string movementSound;

    static const Record<GroundPositionalMovementComponent>& Settings();

    void OnPool() override;

    using PositionalMovementComponent::Pause;
    void Pause() override;

protected:
    void PositionalMovementComponentDidBeginMoving() override;
    void PositionalMovementComponentDidReverse(Direction reversalDirection) override;
    void PositionalMovementComponentDidPause() override;

private:
    template<class Visit> void LeadGroup(const Visit& visit);
    void StartSound();
    void StopSound();

    bool _isHeard = false;
    bool _isLed = false; // whether another ground of the group controls this one now
};

} // namespace warren
