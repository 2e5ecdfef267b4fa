#pragma once

#include "engine/Component.h"

#include <cstddef>
#include <vector>

namespace warren {

// A faster dynamic_cast<T*>. The result, and the offset of T within the object, are the same for all objects of a
// class, so they are cached by class.
template<class T> T* ComponentCast(Component& component) {
    enum : ptrdiff_t { Unknown = PTRDIFF_MIN, No };
    static std::vector<ptrdiff_t> distances;

    const ComponentTypeIndex type = component.TypeIndex();
    if (type >= distances.size())
        distances.resize(type + 1, Unknown);

    char* const address = reinterpret_cast<char*>(&component);
    ptrdiff_t& distance = distances[type];
    if (distance == Unknown) {
        T* const cast = dynamic_cast<T*>(&component);
        distance = cast ? reinterpret_cast<char*>(cast) - address : ptrdiff_t(No);
    }
    return distance == No ? nullptr : reinterpret_cast<T*>(address + distance);
}

} // namespace warren
