#pragma once

#include "entities/EntityComponent.h"

#include <vector>

namespace warren {

class ColliderComponent;

// Notices for a follower who comes near. Stands on a child object with a collider.
class FollowSensor final : public EntityComponent {
public:
    ColliderComponent* mainCollider = nullptr;

    void OnCreate() override;

    void RemoveIgnoredFriendlyCollision(LevelEntity* other);
    void ClearIgnoredFriendlyCollisions();
};

} // namespace warren
