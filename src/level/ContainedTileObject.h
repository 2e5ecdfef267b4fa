#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

// An object inside a container. When the container releases the object, it appears on the container's cell.
struct ContainedTileObject {
    std::string id;
    std::string name;
    std::optional<uint32_t> startFeatureMask;

    bool IsValid() const { return !name.empty(); }
    uint32_t StartFeatureMask() const { return startFeatureMask.value_or(0); }

    int32_t GetHashCode() const;

    // An empty id or name of `other` matches any.
    bool operator==(const ContainedTileObject& other) const;
};

template<> Record<ContainedTileObject> Describe();

} // namespace warren
