/*
 * Runs the phases of a frame and destroys objects in stages: first their references end, then the
 * destroy hooks run and the object leaves the hierarchy, and last its memory is freed. The hook
 * lists hold raw pointers, so removed objects and components stay in `_removedObjects` and
 * `_removedComponents` until RemoveDestroyed() has taken them off those lists. Call() starts
 * waiting components before it runs a hook.
 */
#include "engine/Scene.h"

#include <algorithm>

namespace warren {

Scene::~Scene() {
    // Needs two loops: the references in all roots end before the first hook runs, so a hook can't
    // reach another root that is about to go.
    for (const auto& root : _roots)
        root->EndAllReferences();
    for (const auto& root : _roots)
        root->RunDestroyHooks();
}

SceneObject& Scene::Add(std::unique_ptr<SceneObject> added, SceneObject* parent) {
    if (parent)
        return parent->AddChild(std::move(added));

    SceneObject& object = *added;
    _roots.push_back(std::move(added));
    // Comes after the push, because entering the scene runs hooks, and Siblings() must already
    // find the object among the roots.
    object.EnterScene(*this);
    return object;
}

SceneObject& Scene::Create(std::string name, SceneObject* parent) {
    return Add(std::make_unique<SceneObject>(std::move(name)), parent);
}

void Scene::Destroy(SceneObject& object) {
    if (object.IsDestroyed())
        return;
    // Marks the children as well, so a later Destroy() of a child returns early and isn't queued
    // separately.
    object.EndAllReferences();
    _destroyedObjects.push_back(&object);
}

void Scene::Destroy(Component& component) {
    if (component.IsDestroyed())
        return;
    component.EndReferences();
    _destroyedComponents.push_back(&component);
}

void Scene::DestroyImmediately(SceneObject& object) {
    if (object.IsDestroyed())
        return;
    object.EndAllReferences();
    Remove(object);
}

void Scene::DestroyImmediately(Component& component) {
    if (component.IsDestroyed())
        return;
    component.EndReferences();
    Remove(component);
}

void Scene::Remove(SceneObject& object) {
    object.RunDestroyHooks();
    _removedObjects.push_back(object.Detach());
}

void Scene::Remove(Component& component) {
    component.RunDestroyHooks();
    // Looks up the place only after the hooks have run, because a hook may add components and so
    // invalidate an iterator.
    auto& components = component.Owner()._components;
    const auto place = std::find_if(components.begin(), components.end(),
                                    [&component](const auto& other) { return other.get() == &component; });
    _removedComponents.push_back(std::move(*place));
    components.erase(place);
}

void Scene::FixedStep() {
    Call(_fixed, &Component::FixedUpdate);
    _routines.ResumeAfterFixedStep();
}

void Scene::Update() {
    Call(_frame, &Component::Update);
    // Resumes between the two hooks, so LateUpdate sees the changes of both Update and the
    // routines.
    _routines.ResumeAfterUpdate();
    Call(_late, &Component::LateUpdate);
}

void Scene::EndFrame() {
    _routines.ResumeAtEndOfFrame();
    if (_build) {
        // Empties `_build` first, so that a ReplaceWith() call during the replacement is kept for
        // the end of the next frame.
        const auto build = std::exchange(_build, {});
        for (const auto& root : _roots) {
            if (!root->_isPersistent)
                Destroy(*root);
        }
        // Runs the old objects' destroy hooks and takes them out of `_roots` before `build` adds
        // new ones.
        RemoveDestroyed();
        build(*this);
    }
    RemoveDestroyed();
}

void Scene::Register(Component& component) {
    if (component._hooks & Component::Fixed)
        _fixed.push_back(&component);
    if (component._hooks & Component::Frame)
        _frame.push_back(&component);
    if (component._hooks & Component::Late)
        _late.push_back(&component);
}

void Scene::StartAwaiting() {
    while (!_unstarted.empty()) {
        // Iterates over a list that was taken out, because OnStart may add components. Those land
        // in the fresh `_unstarted`, and the outer loop handles them in the same call.
        for (Component* component : std::exchange(_unstarted, {})) {
            const bool starts = component->_isLive && !component->_hasStarted && !component->IsDestroyed();
            if (starts) {
                // Set before the hook, so that a second entry for the same component doesn't start
                // it again.
                component->_hasStarted = true;
                component->OnStart();
            }
        }
    }
}

// Calls a hook on all active components. Those that are added during the loop must wait for the next call.
void Scene::Call(std::vector<Component*>& components, void (Component::*hook)()) {
    StartAwaiting();
    // With 3 components, one that registers during the loop gets index 3 and isn't reached.
    // Indices stay valid when the vector reallocates.
    const size_t count = components.size();
    for (size_t i = 0; i < count; ++i) {
        Component& component = *components[i];
        if (component._isLive && !component.IsDestroyed())
            (component.*hook)();
    }
}

void Scene::RemoveDestroyed() {
    // Repeats because destroy hooks may destroy more objects, which are queued again.
    while (!_destroyedObjects.empty() || !_destroyedComponents.empty()) {
        for (Component* component : std::exchange(_destroyedComponents, {}))
            Remove(*component);
        for (SceneObject* object : std::exchange(_destroyedObjects, {}))
            Remove(*object);
    }
    if (_removedObjects.empty() && _removedComponents.empty())
        return;

    const auto isDestroyed = [](const Component* component) { return component->IsDestroyed(); };
    // Must happen before the memory is freed, since the check reads each component.
    for (auto* components : {&_unstarted, &_fixed, &_frame, &_late})
        std::erase_if(*components, isDestroyed);

    // Deletes stopped routines before the components are freed, because the destructors of a routine's locals may
    // access them.
    _routines.DropStopped();

    // Frees the removed objects and components. If their destructors destroy others, those are freed in the next frame.
    const auto components = std::exchange(_removedComponents, {});
    const auto objects = std::exchange(_removedObjects, {});
}

} // namespace warren
