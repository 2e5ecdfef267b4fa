#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// A pressure plate is on while something that can move has landed on its ground.
class PlateCollisionComponent final : public CollisionComponent, public IEnvironmentRemoveListener {
public:
    void TakeSlots(ComponentSlots& slots) override {
        CollisionComponent::TakeSlots(slots);
        Take(slots.plateCollisionComponent, this);
    }
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    bool ShouldHandleCollisionEvent(const LevelEntity& other) const override;
    void CollisionStay(LevelEntity& other) override;
    void CollisionExit() override;

private:
    bool ShouldEntityCauseOnState(const LevelEntity& other) const;
    bool IsInContactWithEntityCausingOnState() const;
};

} // namespace warren
