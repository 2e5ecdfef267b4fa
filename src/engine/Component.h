#pragma once

#include "engine/ComponentTypeIndex.h"
#include "engine/Routine.h"

#include <memory>
#include <type_traits>

namespace warren {

class Scene;
class SceneObject;
template<class T> class Record;

// Part of a scene object. Its hooks run in this order:
//
//   OnCreate      once, when the object and its children exist; parents first, even on an inactive object
//   OnEnable      each time it becomes active; the first time, its creator may not have configured it yet
//   OnStart       once, before its first step or update
//   FixedUpdate   each fixed step while active
//   Update        each frame while active, then LateUpdate
//   OnDisable     each time it becomes inactive
//   OnDestroy     once, at the end of the frame in which it was destroyed
//
// The scene calls OnStart and the updates only on classes that override them, so the others cost nothing.
class Component : public Object {
public:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    // The properties that a template may set. A subclass with more properties hides this function with its own.
    static const Record<Component>& Settings();

    ComponentTypeIndex TypeIndex() const { return _typeIndex; }

    SceneObject& Owner() const { return *_owner; }
    Scene& GetScene() const;

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool isEnabled);

    // Whether the component is enabled, and its object and all parents are active.
    bool IsActiveAndEnabled() const { return _isLive; }

    // The component must be active and enabled.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    template<class T> T* GetComponent() const;

private:
    friend class Scene;
    friend class SceneObject;
    template<class T> friend std::unique_ptr<T> MakeComponent();

    enum Hook : unsigned { Start = 1, Fixed = 2, Frame = 4, Late = 8 };

    template<class T> static constexpr unsigned HooksOf() {
        using None = void (Component::*)();
        unsigned hooks = 0;
        hooks |= std::is_same_v<decltype(&T::OnStart), None> ? 0 : Start;
        hooks |= std::is_same_v<decltype(&T::FixedUpdate), None> ? 0 : Fixed;
        hooks |= std::is_same_v<decltype(&T::Update), None> ? 0 : Frame;
        hooks |= std::is_same_v<decltype(&T::LateUpdate), None> ? 0 : Late;
        return hooks;
    }

    void Create();
    void UpdateLive();
    void RunDestroyHooks();

    SceneObject* _owner = nullptr;
    ComponentTypeIndex _typeIndex = 0;
    unsigned _hooks = 0;
    bool _isEnabled = true;
    bool _isCreated = false;
    bool _isLive = false;
    bool _hasStarted = false;
    bool _hasRoutines = false;
};

template<class T> std::unique_ptr<T> MakeComponent() {
    auto component = std::make_unique<T>();
    component->_typeIndex = ComponentTypeIndexOf<T>();
    component->_hooks = Component::HooksOf<T>();
    return component;
}

} // namespace warren
