#pragma once

#include "engine/Scene.h"

namespace warren::SceneObjectExtensions {

template<class T> T& AddComponentIfMissing(SceneObject& object) {
    T* component = object.GetComponent<T>();
    return component ? *component : object.AddComponent<T>();
}

// The first one, at the end of the frame.
template<class T> void RemoveComponentIfAttached(SceneObject& object) {
    if (T* component = object.GetComponent<T>())
        object.GetScene().Destroy(*component);
}

template<class T> void RemoveComponentImmediateIfAttached(SceneObject& object) {
    if (T* component = object.GetComponent<T>())
        object.GetScene().DestroyImmediately(*component);
}

// Of the object and all below it, inactive ones included.
void SetLayerRecursively(SceneObject& object, int layer);

} // namespace warren::SceneObjectExtensions
