#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>

namespace warren {

// The state of the backend. The game asks for it if other requests fail.
struct ServerStatus {
    static constexpr int32_t Well = 200;
    static constexpr int32_t UnderMaintenance = 503;
    static constexpr int32_t FullDisk = 507; // the server can't store the request's data

    int32_t status = Well;
    int32_t downtimeMinutes = 0; // remaining minutes of the maintenance
};

template<> Record<ServerStatus> Describe();

} // namespace warren
