#pragma once

#include "simulation/entities/LivingEntity.h"
#include "simulation/entities/collision/IContactListener.h"

#include <vector>

namespace warren {

// Notices for a follower who comes near. Stands on a child object with a collider.
//
// It stops listening to friends, until somebody changes sides: then they are noticed as if they had just come.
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
