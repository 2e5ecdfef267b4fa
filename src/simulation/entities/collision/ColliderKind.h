#pragma once

#include "engine/OverlapWorld.h"

namespace warren {

class ColliderComponent;

// What the collider is to others, and whom it never touches, whatever happens: a saw the ground below it, for example.
// Only follows from what stays the same in all lives of its entity.
ColliderKinds KindsOf(const ColliderComponent& collider);

} // namespace warren
