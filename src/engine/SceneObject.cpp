/*
 * Keeps the hierarchy and passes hooks and the live state down through it. An object in a scene is
 * owned by the list that Siblings() returns, so moving it means taking its pointer out with
 * Detach() and inserting it elsewhere. Outside a scene, components and children are only stored;
 * EnterScene() later creates them and then enables them through UpdateLive().
 */
#include "engine/SceneObject.h"

#include "engine/Scene.h"

#include <algorithm>

namespace warren {

// If this object is being destroyed, the new component counts as destroyed, too. It is freed later, so that the caller
// can still access it.
Component& SceneObject::AddComponent(std::unique_ptr<Component> added) {
    Component& component = *added;
    component._owner = this;
    _components.push_back(std::move(added));
    if (_scene) {
        component.Create();
        if (IsDestroyed())
            component.EndReferences();
        component.UpdateLive();
    }
    return component;
}

SceneObject& SceneObject::AddChild(std::unique_ptr<SceneObject> added) {
    SceneObject& child = *added;
    child._parent = this;
    _children.push_back(std::move(added));
    if (_scene)
        child.EnterScene(*_scene);
    return child;
}

void SceneObject::SetParent(SceneObject* parent, bool keepsWorldPosition) {
    if (parent == _parent)
        return;

    // Read before the parent changes. For example, an object at world x 12 that moves to a parent
    // at 5 gets the local x 7.
    const Vector3 position = Position();
    // Must precede the change of `_parent`, from which Siblings() determines the list to search.
    std::unique_ptr<SceneObject> self = Detach();
    _parent = parent;
    Siblings().push_back(std::move(self));
    if (keepsWorldPosition)
        SetPosition(position);
    UpdateLive();
}

void SceneObject::SetSiblingIndex(size_t index) {
    std::unique_ptr<SceneObject> self = Detach();
    auto& siblings = Siblings();
    // The index counts without this object: in A, B, C, moving A to 1 gives B, A, C. An index that
    // is too large appends.
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size())), std::move(self));
}

void SceneObject::SetActive(bool isActive) {
    _isActive = isActive;
    UpdateLive();
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() const {
    // An object without a parent must be in a scene here.
    return _parent ? _parent->_children : _scene->_roots;
}

std::unique_ptr<SceneObject> SceneObject::Detach() {
    auto& siblings = Siblings();
    // Searches from the end, because recently added objects are often removed first.
    const auto place =
        std::find_if(siblings.rbegin(), siblings.rend(), [this](const auto& sibling) { return sibling.get() == this; });
    std::unique_ptr<SceneObject> self = std::move(*place);
    // The base of a reverse iterator points one element further, so it is advanced first to erase
    // the right one.
    siblings.erase(std::next(place).base());
    return self;
}

void SceneObject::EnterScene(Scene& scene) {
    const auto setScene = [&scene](auto& self, SceneObject& object) -> void {
        object._scene = &scene;
        for (const auto& child : object._children)
            self(self, *child);
    };
    // Sets the scene in the whole subtree first, because the hooks of one object may use another
    // below it.
    setScene(setScene, *this);
    Create();
    // Under a destroyed parent, the new objects count as destroyed too, and UpdateLive() then
    // doesn't enable them.
    if (_parent && _parent->IsDestroyed())
        EndAllReferences();
    UpdateLive();
}

// Loops that call hooks must use indices, because hooks may add components and children.
void SceneObject::Create() {
    for (size_t i = 0; i < _components.size(); ++i)
        _components[i]->Create();
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->Create();
}

void SceneObject::UpdateLive() {
    const bool isLive = _scene && _isActive && (!_parent || _parent->_isLive);
    // If the value stays the same, nothing changes for the children either, so the recursion can
    // stop.
    if (isLive == _isLive || IsDestroyed())
        return;

    // Set before the loops, because the children read it from their parent.
    _isLive = isLive;
    for (size_t i = 0; i < _components.size(); ++i) {
        if (!isLive)
            _components[i]->StopRoutines();
        _components[i]->UpdateLive();
    }
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->UpdateLive();
}

void SceneObject::EndAllReferences() {
    EndReferences();
    for (const auto& component : _components)
        component->EndReferences();
    for (const auto& child : _children)
        child->EndAllReferences();
}

void SceneObject::RunDestroyHooks() {
    for (size_t i = 0; i < _components.size(); ++i)
        _components[i]->RunDestroyHooks();
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->RunDestroyHooks();
}

} // namespace warren
