#include "server/Seats.h"

#include <map>
#include <string_view>
#include <sys/socket.h>
#include <tuple>

namespace warren {

void Seats::Expect() {
    ++_expected;
    MakeRoom();
}

bool Seats::Take(Connection& connection) {
    const std::lock_guard lock(_mutex);
    --_expected;
    _staying.insert(&connection);
    return !_isClosed;
}

void Seats::Leave(Connection& connection) {
    const std::lock_guard lock(_mutex);
    _staying.erase(&connection);
}

void Seats::MakeRoom() {
    if (_expected == 0)
        return;
    const std::lock_guard lock(_mutex);
    while (_expected + _staying.size() > _count) {
        Connection* idle = FindIdle();
        if (!idle)
            return;
        _staying.erase(idle);
        idle->HangUp();
    }
}

void Seats::Close() {
    const std::lock_guard lock(_mutex);
    _isClosed = true;
    for (const Connection* connection : _staying)
        ::shutdown(connection->socket(), SHUT_RD);
}

Connection* Seats::FindIdle() const {
    constexpr std::chrono::seconds Patience{1}; // with clients who have sent whole requests before
    const Connection::Clock::time_point now = Connection::Clock::now();
    std::map<std::string_view, ptrdiff_t> countByNetwork;
    for (const Connection* connection : _staying)
        ++countByNetwork[connection->Network()];
    Connection* found = nullptr;
    std::tuple<bool, ptrdiff_t, Connection::Clock::time_point> lowest;
    for (Connection* connection : _staying) {
        const Connection::Clock::time_point since = connection->WaitsSince();
        const bool isKnown = connection->HasBeenAnswered();
        const std::tuple rank(isKnown, -countByNetwork[connection->Network()], since);
        if (since == Connection::Never || (isKnown && now - since < Patience) || (found && rank >= lowest))
            continue;
        found = connection;
        lowest = rank;
    }
    return found;
}

} // namespace warren
