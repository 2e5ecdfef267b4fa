#pragma once

#include "engine/ComponentCast.h"
#include "engine/Vector.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

class Scene;

// A thing in a scene: a name, a place in the hierarchy and in the world, and the components that make it what it is.
//
// A child stands at its parent's position plus its own. Rotation and scale turn and size what is drawn, children
// included, but never move where a child stands: positions decide rounds, and so they are sums, free of trigonometry.
class SceneObject final : public Object {
public:
    std::string name;
    int layer = 0;
    float rotation = 0; // degrees, counter-clockwise
    Vector3 scale{1, 1, 1};

    // An object is made complete before anything in it is told, so this one is inactive and knows no scene until it is
    // added to one.
    explicit SceneObject(std::string objectName = {}) : name(std::move(objectName)) {}

    Scene& GetScene() const { return *_scene; }
    SceneObject* Parent() const { return _parent; }
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return _children; }

    // Keeps the position relative to the parent, or the one in the world.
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

    // Its own switch, and whether that of everything above it is on too.
    bool IsActive() const { return _isActive; }
    bool IsActiveInHierarchy() const { return _isLive; }
    void SetActive(bool isActive);

    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    template<class T> T& AddComponent() { return static_cast<T&>(AddComponent(MakeComponent<T>())); }
    Component& AddComponent(std::unique_ptr<Component> component);

    // The first component that is a T: a class, a base or an interface.
    template<class T> T* GetComponent() const {
        for (const auto& component : _components) {
            if (T* found = As<T>(*component))
                return found;
        }
        return nullptr;
    }

    // Calls visit(T&) for every T on this object and then on each child with all below it.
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
    void TellDestroyed();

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
