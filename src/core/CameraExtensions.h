#pragma once

#include "engine/Screen.h"
#include "engine/graphics/Renderer.h"

#include <vector>

namespace warren {

class OverlapWorld;
class SceneObject;

// The edges of a view, and conversions from screen to world positions.
namespace CameraExtensions {

// Half of the visible width.
inline float HorizontalExtent(const View& view) {
    return view.halfHeight * view.aspect;
}
inline float ScreenEdgeLeft(const View& view) {
    return view.center.x - HorizontalExtent(view);
}
inline float ScreenEdgeRight(const View& view) {
    return view.center.x + HorizontalExtent(view);
}
inline float WorldEdgeBottom(const View& view) {
    return view.center.y - view.halfHeight;
}

// Whether the point is visible, or outside by at most a tenth of the view's size.
bool IsWithinCullingZone(const View& view, Vector2 point);

// Converts a screen position to world coordinates. Pixels count from the lower left corner.
Vector2 WorldPointAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel);

// The objects whose colliders contain this point, sorted by collider rank.
std::vector<SceneObject*> SceneObjectsAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                                       const OverlapWorld& world);
// The object with the lowest collider rank at this point; null if there is none.
SceneObject* SceneObjectAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                         const OverlapWorld& world);

} // namespace CameraExtensions

} // namespace warren
