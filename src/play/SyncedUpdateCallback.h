#pragma once

#include "engine/Reproducible.h"

#include <cstdint>
#include <functional>
#include <string>

namespace warren {

// A function to be called in a later gameplay tick.
struct SyncedUpdateCallback {
    std::string id; // the tick and two random characters
    int tick = 0;
    std::function<void()> callback;

    int32_t GetHashCode() const { return 91 + StringHash(id); }
    friend bool operator==(const SyncedUpdateCallback& a, const SyncedUpdateCallback& b) { return a.id == b.id; }
};

} // namespace warren
