#pragma once

#include "engine/ComponentCast.h"
#include "engine/Vector.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

class Scene;

// An object in a scene: a name, a position in the hierarchy and in the world, and a list of components.
//
// A child's world position is the sum of its own position and its parents'. Rotation and scale only affect drawing.
// Positions affect the simulation, so computing them must not involve trigonometry, whose results differ between
// machines.
class SceneObject final : public Object {
public:
    std::string name;
    int layer = 0;
    float rotation = 0; // in degrees, counter-clockwise
    Vector3 scale{1, 1, 1};

    // A new object is inactive until it is added to a scene. So it can be completed before any hook runs.
    explicit SceneObject(std::string objectName = {}) : name(std::move(objectName)) {}

    Scene& GetScene() const { return *_scene; }
    SceneObject* Parent() const { return _parent; }
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return _children; }

    // Keeps the local position, or the world position if `keepsWorldPosition` is set.
    void SetParent(SceneObject* parent, bool keepsWorldPosition = false);
    void SetSiblingIndex(size_t index);
    SceneObject& AddChild(std::unique_ptr<SceneObject> child);

    Vector3 LocalPosition() const { return _localPosition; }
    void SetLocalPosition(Vector3 position) { _localPosition = position; }
    Vector3 Position() const {
        Vector3 position = _localPosition;
        for (const SceneObject* parent = _parent; parent; parent = parent->_parent)
            position = position + parent->_localPosition;
        return position;
    }
    void SetPosition(Vector3 position) { _localPosition = _parent ? position - _parent->Position() : position; }

    // IsActive() is the object's own setting; IsActiveInHierarchy() also requires all parents to be active.
    bool IsActive() const { return _isActive; }
    bool IsActiveInHierarchy() const { return _isLive; }
    void SetActive(bool isActive);

    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    template<class T> T& AddComponent() { return static_cast<T&>(AddComponent(MakeComponent<T>())); }
    Component& AddComponent(std::unique_ptr<Component> component);

    // The first component of type T, which may be a class, a base class or an interface. Null if there is none.
    template<class T> T* GetComponent() const {
        for (const auto& component : _components) {
            if (T* found = As<T>(*component))
                return found;
        }
        return nullptr;
    }

    // Calls visit(T&) for every component of type T on this object, then for each child recursively.
    template<class T, class Visit> void ForEachComponent(Visit visit, bool includeInactive = false) const {
        if (IsDestroyed() || (!includeInactive && !_isActive))
            return;
        for (const auto& component : _components) {
            if (T* found = As<T>(*component))
                visit(*found);
        }
        for (const auto& child : _children)
            child->ForEachComponent<T>(visit, includeInactive);
    }

    template<class T> std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<T*> components;
        ForEachComponent<T>([&components](T& component) { components.push_back(&component); }, includeInactive);
        return components;
    }

private:
    friend class Component;
    friend class Scene;

    template<class T> static T* As(Component& component) {
        return component.IsDestroyed() ? nullptr : ComponentCast<T>(component);
    }

    std::vector<std::unique_ptr<SceneObject>>& Siblings() const;
    std::unique_ptr<SceneObject> Detach();
    void EnterScene(Scene& scene);
    void Create();
    void UpdateLive();
    void EndAllReferences();
    void RunDestroyHooks();

    Scene* _scene = nullptr;
    SceneObject* _parent = nullptr;
    std::vector<std::unique_ptr<Component>> _components;
    std::vector<std::unique_ptr<SceneObject>> _children;
    Vector3 _localPosition;
    bool _isActive = true;
    bool _isLive = false;
    bool _isPersistent = false;
};

template<class T> T* Component::GetComponent() const {
    return _owner->GetComponent<T>();
}

} // namespace warren
