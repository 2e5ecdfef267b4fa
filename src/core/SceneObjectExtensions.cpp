/*
 * Puts an object and, by recursion through its children, everything below it on one layer.
 */
#include "core/SceneObjectExtensions.h"

namespace warren::SceneObjectExtensions {

void SetLayerRecursively(SceneObject& object, int layer) {
    object.layer = layer;
    for (const auto& child : object.Children())
        SetLayerRecursively(*child, layer);
}

} // namespace warren::SceneObjectExtensions
