#pragma once

#include "engine/SceneObject.h"

#include <span>
#include <string_view>
#include <vector>

// Helpers for an object's place in the world and in the hierarchy. Objects that are destroyed but not yet removed
// count as gone.
namespace warren::TransformExtensions {

// The children stay where they stand in the world.
void SetPositionWithoutMovingChildren(SceneObject& object, Vector3 position);

// The last child goes first.
void DestroyChildren(SceneObject& object, std::span<const SceneObject* const> except = {});
void DestroyChildrenImmediate(SceneObject& object, std::span<const SceneObject* const> except = {});

// All below the object: each child, followed at once by all below it.
std::vector<SceneObject*> Descendants(const SceneObject& object);

// By name, or by a path of names such as "body/head". A direct child wins over one further down; null when there is
// none.
SceneObject* FindRecursive(const SceneObject& object, std::string_view path);

// Moves the object to the place that the other has among their parent's children. Does nothing when they are no
// siblings.
void SetSiblingUnder(SceneObject& object, const SceneObject& other);

} // namespace warren::TransformExtensions
