#include "core/TransformExtensions.h"

#include "engine/Scene.h"

#include <algorithm>

namespace warren::TransformExtensions {
namespace {

// Returns a copy, because hooks may change the parent's list of children.
std::vector<SceneObject*> ChildrenToDestroy(const SceneObject& object, std::span<const SceneObject* const> except) {
    std::vector<SceneObject*> children;
    for (const auto& child : object.Children()) {
        if (std::find(except.begin(), except.end(), child.get()) == except.end())
            children.push_back(child.get());
    }
    std::reverse(children.begin(), children.end());
    return children;
}

void AddDescendants(const SceneObject& object, std::vector<SceneObject*>& descendants) {
    for (const auto& child : object.Children()) {
        if (child->IsDestroyed())
            continue;
        descendants.push_back(child.get());
        AddDescendants(*child, descendants);
    }
}

SceneObject* FindChild(const SceneObject& object, std::string_view path) {
    const size_t slash = path.find('/');
    for (const auto& child : object.Children()) {
        if (child->IsDestroyed() || child->name != path.substr(0, slash))
            continue;
        SceneObject* found = slash == path.npos ? child.get() : FindChild(*child, path.substr(slash + 1));
        if (found)
            return found;
    }
    return nullptr;
}

} // namespace

void SetPositionWithoutMovingChildren(SceneObject& object, Vector3 position) {
    std::vector<Vector3> positions;
    for (const auto& child : object.Children())
        positions.push_back(child->Position());
    object.SetPosition(position);
    for (size_t i = 0; i < positions.size(); ++i)
        object.Children()[i]->SetPosition(positions[i]);
}

void DestroyChildren(SceneObject& object, std::span<const SceneObject* const> except) {
    for (SceneObject* child : ChildrenToDestroy(object, except))
        object.GetScene().Destroy(*child);
}

void DestroyChildrenImmediate(SceneObject& object, std::span<const SceneObject* const> except) {
    for (SceneObject* child : ChildrenToDestroy(object, except))
        object.GetScene().DestroyImmediately(*child);
}

std::vector<SceneObject*> Descendants(const SceneObject& object) {
    std::vector<SceneObject*> descendants;
    AddDescendants(object, descendants);
    return descendants;
}

SceneObject* FindRecursive(const SceneObject& object, std::string_view path) {
    if (SceneObject* found = FindChild(object, path))
        return found;
    for (const auto& child : object.Children()) {
        if (child->IsDestroyed())
            continue;
        if (SceneObject* found = FindRecursive(*child, path))
            return found;
    }
    return nullptr;
}

void SetSiblingUnder(SceneObject& object, const SceneObject& other) {
    if (!object.Parent() || other.Parent() != object.Parent())
        return;
    const auto& siblings = object.Parent()->Children();
    const auto place =
        std::find_if(siblings.begin(), siblings.end(), [&other](const auto& child) { return child.get() == &other; });
    object.SetSiblingIndex(static_cast<size_t>(place - siblings.begin()));
}

} // namespace warren::TransformExtensions
