/*
 * Converts between pixels, shares of a view and world positions, and looks up the objects under a
 * pixel by asking the OverlapWorld for colliders at the matching world point.
 */
#include "core/CameraExtensions.h"

#include "engine/Component.h"
#include "engine/OverlapWorld.h"

namespace warren::CameraExtensions {

bool IsWithinCullingZone(const View& view, Vector2 point) {
    constexpr double Margin = 0.1;
    // A share is 0 at the left or bottom edge and 1 at the opposite one. If the view is 20 wide, a
    // point 1 unit outside has the share -0.05 and is near; 3 units outside give -0.15, which is
    // too far.
    const auto isNear = [](float share) { return share >= -Margin && share <= 1 + Margin; };
    return isNear((point.x - ScreenEdgeLeft(view)) / (2 * HorizontalExtent(view))) &&
           isNear((point.y - WorldEdgeBottom(view)) / (2 * view.halfHeight));
}

Vector2 WorldPointAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel) {
    // Maps 0 to the width onto -1 to 1: pixel 600 of 800 gives 0.5, halfway from the centre to the
    // right edge.
    const float right = 2 * pixel.x / static_cast<float>(screen.width) - 1;
    const float up = 2 * pixel.y / static_cast<float>(screen.height) - 1;
    return view.center + Vector2{right * HorizontalExtent(view), up * view.halfHeight};
}

std::vector<SceneObject*> SceneObjectsAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                                       const OverlapWorld& world) {
    std::vector<ColliderId> colliders;
    world.FindAt(WorldPointAtScreenPosition(view, screen, pixel), colliders);
    std::vector<SceneObject*> objects;
    for (const ColliderId collider : colliders) {
        // Colliders without an owner are left out, so the list can be empty even where colliders
        // were found.
        if (const Component* owner = world.Find(collider)->owner)
            objects.push_back(&owner->Owner());
    }
    return objects;
}

SceneObject* SceneObjectAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                         const OverlapWorld& world) {
    const std::vector<SceneObject*> objects = SceneObjectsAtScreenPosition(view, screen, pixel, world);
    return objects.empty() ? nullptr : objects.front();
}

} // namespace warren::CameraExtensions
