#pragma once

#include "engine/Screen.h"
#include "engine/graphics/Renderer.h"

#include <vector>

namespace warren {

class OverlapWorld;
class SceneObject;

// Where a view ends, and what lies where on it.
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

// Within the screen or a tenth of it around.
bool IsWithinCullingZone(const View& view, Vector2 point);

// The place in the world under a pixel. As with mice and fingers, pixels count upwards.
Vector2 WorldPointAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel);

// Whose colliders lie under a pixel, in order of their ranks.
std::vector<SceneObject*> SceneObjectsAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                                       const OverlapWorld& world);
// The first of them; null when there is none.
SceneObject* SceneObjectAtScreenPosition(const View& view, const Screen& screen, Vector2 pixel,
                                         const OverlapWorld& world);

} // namespace CameraExtensions

} // namespace warren
