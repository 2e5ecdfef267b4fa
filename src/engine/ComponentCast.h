#pragma once

#include "engine/Component.h"

#include <cstddef>
#include <vector>

namespace warren {

// What dynamic_cast<T*> answers, at the price of a look-up: whether a class is a T, and where in the object, is the
// same for all of its objects, so it is asked once a class.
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
