#include "backend/records/UserAppSession.h"

#include "engine/Record.h"

namespace warren {

template<> Record<LogEntry> Describe() {
    return {
        {"timestamp", &LogEntry::timestamp},
        {"message", &LogEntry::message},
    };
}

template<> Record<UserAppSession::Event> Describe() {
    using Event = UserAppSession::Event;
    return {
        {"type", &Event::type},
        {"time", &Event::time},
        {"label", &Event::label},
        {"data", &Event::data},
    };
}

template<> Record<UserAppSession> Describe() {
    return {
        {"id", &UserAppSession::id},
        {"user", &UserAppSession::user},
        {"timeBySceneName", &UserAppSession::timeBySceneName, Field::Updatable},
        {"events", &UserAppSession::events, Field::Updatable},
        {"logEntries", &UserAppSession::logEntries, Field::Updatable},
    };
}

} // namespace warren
