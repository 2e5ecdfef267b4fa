#pragma once

#include "engine/OverlapWorld.h"

namespace warren {

class ColliderComponent;

// What a collider is, and which kinds of colliders it never touches. For example, a saw never touches the ground below
// it. Depends only on properties that stay the same when the entity is reused.
ColliderKinds KindsOf(const ColliderComponent& collider);

} // namespace warren
