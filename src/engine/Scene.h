#pragma once

#include "engine/FrameClock.h"
#include "engine/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace warren {

// Owns the living objects and calls their hooks. The main loop drives it.
class Scene {
public:
    FrameClock clock;

    Scene() = default;
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;
    ~Scene();

    // The object and all below it are created and enabled before this returns; they start later, so that the caller
    // can configure them.
    SceneObject& Add(std::unique_ptr<SceneObject> object, SceneObject* parent = nullptr);
    SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    // References read as null at once and no further update runs; the hooks and the memory follow at the end of the
    // frame. Destroying something twice is harmless.
    void Destroy(SceneObject& object);
    void Destroy(Component& component);

    // The hooks run now, and the object leaves the hierarchy; only the memory waits for the end of the frame.
    void DestroyImmediately(SceneObject& object);
    void DestroyImmediately(Component& component);

    // A persistent root object stays when the scene is replaced.
    void SetPersistent(SceneObject& root) { root._isPersistent = true; }

    // At the end of this frame every root object that is not persistent goes, and `build` makes new ones.
    void ReplaceWith(std::function<void(Scene&)> build) { _build = std::move(build); }

    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return _roots; }

    // All T's in the order of the hierarchy: an object before its children, children in their order.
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
    void Bury(SceneObject& object);
    void Bury(Component& component);

    std::vector<std::unique_ptr<SceneObject>> _roots;
    std::vector<Component*> _unstarted;
    std::vector<Component*> _fixed;
    std::vector<Component*> _frame;
    std::vector<Component*> _late;
    std::vector<SceneObject*> _destroyedObjects;
    std::vector<Component*> _destroyedComponents;
    std::vector<std::unique_ptr<SceneObject>> _buriedObjects;
    std::vector<std::unique_ptr<Component>> _buriedComponents;
    std::function<void(Scene&)> _build;
    RoutineScheduler _routines; // last, so that no routine outlives what it works on
};

} // namespace warren
