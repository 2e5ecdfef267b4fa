#pragma once

#include "simulation/entities/LivingEntity.h"
#include "simulation/entities/collision/IContactListener.h"

#include <vector>

namespace warren {

// Detects entities that come near a follower. Must be on a child object with a collider.
//
// Friends are ignored until they or the follower change sides. Then they are detected as if they had just come near.
class FollowSensor final : public EntityComponent, public IContactListener {
public:
    ColliderComponent* mainCollider = nullptr;

    void OnCreate() override;
    void OnPool() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void OnContact(CollisionPhase phase, LevelEntity& other) override;

    void RemoveIgnoredFriendlyCollision(const LevelEntity* other);
    void ClearIgnoredFriendlyCollisions();

private:
    std::vector<LivingEntity> _ignoredFriends;
};

} // namespace warren
