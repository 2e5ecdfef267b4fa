#pragma once

#include "engine/SceneObject.h"

#include <span>
#include <string_view>
#include <vector>

// Helpers for an object's position in the world and in the hierarchy. Destroyed objects are ignored, even if they
// haven't been removed yet.
namespace warren::TransformExtensions {

// The children keep their positions in the world.
void SetPositionWithoutMovingChildren(SceneObject& object, Vector3 position);

// Destroys the children that aren't in `except`, beginning with the last child.
void DestroyChildren(SceneObject& object, std::span<const SceneObject* const> except = {});
void DestroyChildrenImmediate(SceneObject& object, std::span<const SceneObject* const> except = {});

// All descendants, in the order of the hierarchy: each child is followed by its own descendants.
std::vector<SceneObject*> Descendants(const SceneObject& object);

// Finds a descendant by name, or by a path of names such as "body/head". Prefers direct children. Null if there is
// none.
SceneObject* FindRecursive(const SceneObject& object, std::string_view path);

// Moves `object` to the position of `other` in their parent's list of children. Does nothing if their parents differ.
void SetSiblingUnder(SceneObject& object, const SceneObject& other);

} // namespace warren::TransformExtensions
