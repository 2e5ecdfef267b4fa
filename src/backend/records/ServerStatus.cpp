/*
 * Describes the server's status, in which the status number is required but the downtime isn't.
 */
#include "backend/records/ServerStatus.h"

#include "engine/Record.h"

namespace warren {

template<> Record<ServerStatus> Describe() {
    return {
        {"status", &ServerStatus::status, Field::Required},
        {"downtimeMinutes", &ServerStatus::downtimeMinutes},
    };
}

} // namespace warren
