#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

// What a container releases, on its own cell.
struct ContainedTileObject {
    std::string id;
    std::string name;
    std::optional<uint32_t> startFeatureMask;

    bool IsValid() const { return !name.empty(); }
    uint32_t StartFeatureMask() const { return startFeatureMask.value_or(0); }

    int32_t GetHashCode() const;

    // An id or a name that the other lacks does not count.
    bool operator==(const ContainedTileObject& other) const;
};

template<> Record<ContainedTileObject> Describe();

} // namespace warren
