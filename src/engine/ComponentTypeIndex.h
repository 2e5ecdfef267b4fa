#pragma once

#include <cstdint>

namespace warren {

// A small number for each concrete component class, assigned when its first object is created. Never sort by it: the
// numbers differ from run to run.
using ComponentTypeIndex = uint32_t;

inline ComponentTypeIndex NextComponentTypeIndex() {
    static ComponentTypeIndex next = 0;
    return next++;
}

template<class T> ComponentTypeIndex ComponentTypeIndexOf() {
    static const ComponentTypeIndex Index = NextComponentTypeIndex();
    return Index;
}

} // namespace warren
