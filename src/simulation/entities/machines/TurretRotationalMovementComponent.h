#pragma once

#include "simulation/entities/machines/RotationalMovementComponent.h"

#include <string>

namespace warren {

class TurretAttackComponent;

// Rotates a turret while it is switched on. The turret stops for each shot, and comes to rest facing
// north, east, south or west.
class TurretRotationalMovementComponent : public RotationalMovementComponent {
public:
    std::string rotateSound;

    static const Record<TurretRotationalMovementComponent>& Settings();

    void OnCreate() override;
    void OnUnpooled() override;

    void StartRotation() override;

protected:
    bool RotationalMovementShouldRotate() const override;
    void RotationalMovementDidStartRotating() override;
    float RotationalMovementWillStopRotating(float endRotation) const override;

private:
    const TurretAttackComponent* _attack = nullptr;
};

} // namespace warren
