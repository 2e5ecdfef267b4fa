#pragma once

#include "engine/Scene.h"

namespace warren::SceneObjectExtensions {

template<class T> T& AddComponentIfMissing(SceneObject& object, bool& wasAdded) {
    T* component = object.GetComponent<T>();
    wasAdded = !component;
    return component ? *component : object.AddComponent<T>();
}

template<class T> T& AddComponentIfMissing(SceneObject& object) {
    bool wasAdded = false;
    return AddComponentIfMissing<T>(object, wasAdded);
}

// Removes the first component of this type at the end of the frame.
template<class T> void RemoveComponentIfAttached(SceneObject& object) {
    if (T* component = object.GetComponent<T>())
        object.GetScene().Destroy(*component);
}

template<class T> void RemoveComponentImmediateIfAttached(SceneObject& object) {
    if (T* component = object.GetComponent<T>())
        object.GetScene().DestroyImmediately(*component);
}

// Sets the layer of the object and of all its descendants, even inactive ones.
void SetLayerRecursively(SceneObject& object, int layer);

} // namespace warren::SceneObjectExtensions
