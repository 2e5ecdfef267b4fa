#pragma once

#include "core/LogEntries.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// The log of one session, from the login to the end of the program.
struct UserAppSession {
    struct Event {
        enum class Type : int32_t { Error, View, ButtonPress, Play };

        Type type = Type::Error;
        std::string time; // ISO 8601
        std::string label;
        JsonText data; // an object, or empty
    };

    std::string id;
    std::string user;
    OrderedMap<int32_t> timeBySceneName; // seconds
    std::vector<Event> events;           // only those since the last upload
    std::vector<LogEntry> logEntries;

    // The session of the current login. Empty if there is none.
    static std::optional<UserAppSession>& Current();

    // Adds an event to the current session, if there is one. Ignores an error that repeats the last event.
    using EventData = std::initializer_list<std::pair<std::string_view, std::string_view>>;
    static void AddEvent(Event::Type type, std::string_view label, EventData data = {});
    static void AddErrorEvent(std::string_view label, EventData data = {}) {
        AddEvent(Event::Type::Error, label, data);
    }
    static void AddViewEvent(std::string_view label, EventData data = {}) { AddEvent(Event::Type::View, label, data); }
    static void AddButtonPressEvent(std::string_view label, EventData data = {}) {
        AddEvent(Event::Type::ButtonPress, label, data);
    }
    static void AddPlayEvent(std::string_view label, EventData data = {}) { AddEvent(Event::Type::Play, label, data); }
};

template<> Record<LogEntry> Describe();
template<> Record<UserAppSession::Event> Describe();
template<> Record<UserAppSession> Describe();

} // namespace warren
