#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>

namespace warren {

// How the backend is, for whoever gets no other answer.
struct ServerStatus {
    static constexpr int32_t Well = 200;
    static constexpr int32_t UnderMaintenance = 503;
    static constexpr int32_t FullDisk = 507; // it has no room for what was sent

    int32_t status = Well;
    int32_t downtimeMinutes = 0; // still to come
};

template<> Record<ServerStatus> Describe();

} // namespace warren
