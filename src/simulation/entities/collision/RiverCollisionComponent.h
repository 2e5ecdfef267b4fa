#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class RiverComponent;

// Carries floating ground downstream, in a single move over all river tiles with the same direction and speed.
class RiverCollisionComponent final : public CollisionComponent {
public:
    // True for floating objects and ground made by a potion. Rivers ignore everything else.
    static bool CanCarry(const LevelEntity& other);

    void TakeSlots(ComponentSlots& slots) override {
        CollisionComponent::TakeSlots(slots);
        Take(slots.riverCollisionComponent, this);
    }
    void OnCreate() override;
    void CollisionStay(LevelEntity& other) override;

private:
    bool IsBlockingEntityAtPosition(const LevelEntity& drifting, Vector2 position);
    bool FlowsLike(const RiverCollisionComponent& other) const;

    const RiverComponent* _river = nullptr;
    std::vector<LevelEntity*> _inWay; // buffer for IsBlockingEntityAtPosition(), reused to avoid allocations
};

} // namespace warren
