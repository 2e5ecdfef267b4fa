#pragma once

#include "engine/SceneObject.h"

// Questions that lead upwards in the hierarchy. An object counts among its own ancestors; without an object there are
// none.
namespace warren::Ancestors {

// The nearest, or null.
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
