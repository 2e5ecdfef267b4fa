#pragma once

#include "engine/FrameClock.h"
#include "engine/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace warren {

// Owns the scene objects and calls their hooks. The main loop drives it.
class Scene {
public:
    FrameClock clock;

    Scene() = default;
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;
    ~Scene();

    // Creates and enables the object and its children before it returns. OnStart runs later, so that the caller can
    // configure them first.
    SceneObject& Add(std::unique_ptr<SceneObject> object, SceneObject* parent = nullptr);
    SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    // Immediately makes all references to the object null and stops its updates. At the end of the frame, calls
    // OnDisable and OnDestroy, and frees the memory. Destroying an object twice is harmless.
    void Destroy(SceneObject& object);
    void Destroy(Component& component);

    // Calls OnDisable and OnDestroy now, and removes the object. The memory is still freed at the end of the frame.
    void DestroyImmediately(SceneObject& object);
    void DestroyImmediately(Component& component);

    // A persistent root object is kept when the scene is replaced.
    void SetPersistent(SceneObject& root) { root._isPersistent = true; }

    // At the end of this frame, destroys all root objects that aren't persistent, and calls `build` to create new ones.
    void ReplaceWith(std::function<void(Scene&)> build) { _build = std::move(build); }

    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return _roots; }

    // All components of type T, in the order of the hierarchy: an object comes before its children.
    template<class T> std::vector<T*> FindAll(bool includeInactive = false) const {
        std::vector<T*> found;
        for (const auto& root : _roots)
            root->ForEachComponent<T>([&found](T& component) { found.push_back(&component); }, includeInactive);
        return found;
    }
    template<class T> T* Find(bool includeInactive = false) const {
        const std::vector<T*> found = FindAll<T>(includeInactive);
        return found.empty() ? nullptr : found.front();
    }

    RoutineScheduler& Routines() { return _routines; }

    // The phases of a frame, in the order in which the main loop calls them.
    void BeginFrame(float unscaledDelta) {
        clock.Advance(unscaledDelta);
        _routines.BeginFrame(clock.time, clock.realTime);
    }
    void FixedStep();
    void Update();
    void EndFrame();

private:
    friend class Component;
    friend class SceneObject;

    void Register(Component& component);
    void AwaitStart(Component& component) { _unstarted.push_back(&component); }
    void StartAwaiting();
    void Call(std::vector<Component*>& components, void (Component::*hook)());
    void RemoveDestroyed();
    void Remove(SceneObject& object);
    void Remove(Component& component);

    std::vector<std::unique_ptr<SceneObject>> _roots;
    std::vector<Component*> _unstarted;
    std::vector<Component*> _fixed;
    std::vector<Component*> _frame;
    std::vector<Component*> _late;
    std::vector<SceneObject*> _destroyedObjects;
    std::vector<Component*> _destroyedComponents;
    std::vector<std::unique_ptr<SceneObject>> _removedObjects;
    std::vector<std::unique_ptr<Component>> _removedComponents;
    std::function<void(Scene&)> _build;
    RoutineScheduler _routines; // last member, so that routines are destroyed before the objects they use
};

} // namespace warren
