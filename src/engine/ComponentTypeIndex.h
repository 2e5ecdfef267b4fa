#pragma once

#include <cstdint>

namespace warren {

// A small number for each concrete component class, given when it is first made. Never use it for an order.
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
