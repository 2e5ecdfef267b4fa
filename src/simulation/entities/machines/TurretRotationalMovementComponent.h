#pragma once

#include "simulation/entities/machines/RotationalMovementComponent.h"

#include <string>

namespace warren {

class TurretAttackComponent;

// A turret turns while it is switched on, stands still for each shot, and rests facing a side.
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
