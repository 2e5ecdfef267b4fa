#pragma once

namespace warren {

class ColliderComponent;

// Whether two colliders never touch, whatever happens: that of a saw and that of the ground below it, for example. Only
// asks for what stays the same all their lives.
bool IgnoreEachOther(const ColliderComponent& a, const ColliderComponent& b);

} // namespace warren
