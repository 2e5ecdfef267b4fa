#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// A pressure plate. It is on while an entity that can move stands on its tile.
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
