#pragma once

#include "core/Direction.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"

namespace warren {

class RotatingSawComponent;

// Rotates the rod of a saw, with the blade at its tip. The rod comes to rest at a multiple of 45 degrees
// where nothing is in the way.
class SawRotationalMovementComponent : public RotationalMovementComponent {
public:
    void OnCreate() override;

protected:
    void RotationalMovementDidRotateTo(float rotation) override;
    float RotationalMovementWillStopRotating(float endRotation) const override;
    void RotationalMovementDidStopRotating() override;

private:
    float AdjustRotationForContactedObjects(float rotation) const;
    Vector2 PlaceTowards(Direction8 direction) const;
    bool IsBlockedTowards(Direction8 direction) const;
    float BladeDistanceTo(Direction8 direction) const;

    RotatingSawComponent* _rotatingSaw = nullptr;
};

} // namespace warren
