#pragma once

#include "engine/SceneObject.h"

// Searches upwards in the hierarchy, starting with the object itself. The object may be null.
namespace warren::Ancestors {

// The nearest component of type T; null if there is none.
template<class T> T* Find(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        if (T* component = object->GetComponent<T>())
            return component;
    }
    return nullptr;
}

inline bool Contain(const SceneObject* object, const SceneObject& ancestor) {
    while (object && object != &ancestor)
        object = object->Parent();
    return object;
}

} // namespace warren::Ancestors
