#pragma once

#include "entities/EntityComponent.h"
#include "entities/collision/IContactListener.h"

#include <vector>

namespace warren {

// Notices for a follower who comes near. Stands on a child object with a collider.
class FollowSensor final : public EntityComponent, public IContactListener {
public:
    ColliderComponent* mainCollider = nullptr;

    void OnCreate() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void OnContact(CollisionPhase phase, LevelEntity& other) override;

    void RemoveIgnoredFriendlyCollision(LevelEntity* other);
    void ClearIgnoredFriendlyCollisions();
};

} // namespace warren
