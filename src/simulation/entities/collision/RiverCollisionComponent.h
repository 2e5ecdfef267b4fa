#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class RiverComponent;

// Carries floating ground downstream, over all tiles of the river that flow alike, in one go.
class RiverCollisionComponent final : public CollisionComponent {
public:
    // Things that float and ground made by a potion; rivers take no notice of anything else.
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
    std::vector<LevelEntity*> _inWay; // only used within a search
};

} // namespace warren
