/*
 * Records what happens in the current session, and writes each recorded event to the log as well.
 * The typed helpers in the header all lead to AddEvent(), which turns the data into JSON text and
 * appends the event to the session.
 */
#include "backend/records/UserAppSession.h"

#include "core/DateTimeExtensions.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <array>

namespace warren {

std::optional<UserAppSession>& UserAppSession::Current() {
    static PerGame<std::optional<UserAppSession>> current;
    return *current;
}

void UserAppSession::AddEvent(Event::Type type, std::string_view label, EventData data) {
    if (!Current())
        return;
    std::vector<Event>& events = Current()->events;
    // Compares only the type and the label, so a repeated error with other data is dropped too.
    // After a different event, the same error is added again.
    if (type == Event::Type::Error && !events.empty() && events.back().type == type && events.back().label == label)
        return;

    // Must keep the order of Event::Type, because the number of the type is the index. With a
    // number beyond the array, at() throws.
    constexpr std::array<std::string_view, 4> TypeNames = {"Error", "View", "ButtonPress", "Play"};
    std::string line = StringExtensions::Bracketed(TypeNames.at(static_cast<size_t>(type))) + " " + std::string(label);
    JsonText json;
    for (const auto& [name, value] : data) {
        // The log line shows only this value, while the JSON text gets every pair.
        if (name == "name")
            line.append(" ").append(value);
        // Empty text marks the first pair, which opens the object; later pairs get a comma.
        // Without data the text stays empty, hence the check before the closing brace.
        json.text += json.text.empty() ? '{' : ',';
        AppendJsonText(json.text, name);
        json.text += ':';
        AppendJsonText(json.text, value);
    }
    if (!json.text.empty())
        json.text += '}';
    Logger::Info("UserAppSession", StringExtensions::Colored(line, "E844FF"));
    events.push_back({type, DateTimeHelper::NowISO8601String(), std::string(label), json});
}

template<> Record<LogEntry> Describe() {
    return {
        {"timestamp", &LogEntry::timestamp},
        {"message", &LogEntry::message, Field::UpTo(2)},
    };
}

template<> Record<UserAppSession::Event> Describe() {
    using Event = UserAppSession::Event;
    return {
        {"type", &Event::type},
        {"time", &Event::time},
        {"label", &Event::label},
        {"data", &Event::data, Field::UpTo(4)},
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
