#pragma once

#include "core/LogEntries.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// What happened between a login and the end of the program.
struct UserAppSession {
    struct Event {
        enum class Type : int32_t { Error, View, ButtonPress, Play };

        Type type = Type::Error;
        std::string time; // ISO 8601
        std::string label;
        JsonText data; // an object, or nothing
    };

    std::string id;
    std::string user;
    OrderedMap<int32_t> timeBySceneName; // seconds
    std::vector<Event> events;           // since the last upload
    std::vector<LogEntry> logEntries;
};

template<> Record<LogEntry> Describe();
template<> Record<UserAppSession::Event> Describe();
template<> Record<UserAppSession> Describe();

} // namespace warren
