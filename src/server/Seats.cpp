#include "server/Seats.h"

#include <algorithm>
#include <sys/socket.h>
#include <tuple>
#include <utility>

namespace warren {

// Whose request waits for its answer keeps a thread busy, too.
void Seats::Expect(std::unique_ptr<Connection> client) {
    const std::string network = client->Network();
    std::string fullest;
    {
        const std::lock_guard lock(_mutex);
        ++_countByNetwork[network];
        _line.push_back(std::move(client));
        _hasLine = true;
        if (_line.size() + _staying.size() > _count && CountOf(network) < Fullest()->second)
            fullest = Fullest()->first;
        ShortenLine();
    }
    _isExpected.notify_one();
    MakeRoom();
    if (!fullest.empty())
        _refuseOneOf(fullest);
}

// Each in it takes one of the files that may be open at once.
void Seats::ShortenLine() {
    constexpr size_t Longest = 512;
    if (_line.size() <= Longest)
        return;
    const auto last = std::ranges::find(_line.rbegin(), _line.rend(), Fullest()->first, &Connection::Network);
    const auto leaving = last == _line.rend() ? _line.end() - 1 : last.base() - 1;
    Forget((*leaving)->Network());
    _line.erase(leaving);
}

std::unique_ptr<Connection> Seats::Next() {
    std::unique_lock lock(_mutex);
    _isExpected.wait(lock, [this] { return _isClosed || !_line.empty(); });
    if (_isClosed)
        return nullptr;
    const auto next =
        std::ranges::min_element(_line, {}, [this](const auto& client) { return CountOf(client->Network()); });
    std::unique_ptr<Connection> client = std::move(*next);
    _line.erase(next);
    _hasLine = !_line.empty();
    _staying.emplace(client.get(), Seat{client->Network()});
    return client;
}

void Seats::Leave(const Connection& client) {
    const std::lock_guard lock(_mutex);
    Forget(client);
}

void Seats::Move(const Connection& client, const std::string& network) {
    const std::lock_guard lock(_mutex);
    const auto seat = _staying.find(&client);
    if (seat == _staying.end() || seat->second.network == network)
        return;
    Forget(seat->second.network);
    ++_countByNetwork[network];
    seat->second.network = network;
}

bool Seats::MayStay(const Connection& client) {
    constexpr std::chrono::milliseconds While{250}; // enough to get into the game
    if (!_hasLine)
        return true;
    const std::lock_guard lock(_mutex);
    const auto seat = _staying.find(&client);
    if (seat == _staying.end())
        return false;
    const bool isFull = _line.size() + _staying.size() > _count;
    if (isFull && Connection::Clock::now() - seat->second.since > While)
        return false;
    return std::ranges::none_of(
        _line, [&](const auto& waiting) { return CountOf(waiting->Network()) < CountOf(seat->second.network); });
}

void Seats::MakeRoom() {
    if (!_hasLine)
        return;
    const std::lock_guard lock(_mutex);
    while (_line.size() + _staying.size() > _count) {
        const Connection* idle = FindIdle();
        if (!idle)
            return;
        SendAway(*idle);
    }
}

void Seats::SaveMemory() {
    const std::lock_guard lock(_mutex);
    while (const Connection* slowest = FindSlowest())
        SendAway(*slowest);
}

void Seats::SendAway(const Connection& client) {
    Forget(client);
    client.HangUp();
}

void Seats::Close() {
    const std::lock_guard lock(_mutex);
    _isClosed = true;
    _isExpected.notify_all();
    for (const auto& [client, seat] : _staying)
        ::shutdown(client->socket(), SHUT_RD);
}

// Rather one who has never sent a whole request, then one of the network that has most clients here, then the one who
// has been silent for longest. A second is allowed to all but a network that has half of the seats.
const Connection* Seats::FindIdle() const {
    constexpr std::chrono::seconds Patience{1};
    const Connection::Clock::time_point now = Connection::Clock::now();
    const Connection* found = nullptr;
    std::tuple<bool, ptrdiff_t, Connection::Clock::time_point> lowest;
    for (const auto& [client, seat] : _staying) {
        const Connection::Clock::time_point since = client->WaitsSince();
        const size_t count = CountOf(seat.network);
        const bool mayWait = (count <= _count / 2 || client->Unsent() > 0) && now - since < Patience;
        const std::tuple rank(client->HasBeenAnswered(), -static_cast<ptrdiff_t>(count), since);
        if (since == Connection::Never || mayWait || (found && rank >= lowest))
            continue;
        found = client;
        lowest = rank;
    }
    return found;
}

// In the network for which most waits, whoever has let us wait for longest; none while there is enough memory.
const Connection* Seats::FindSlowest() const {
    constexpr size_t MostUnsent = 64 << 20;
    size_t all = 0;
    std::map<std::string_view, size_t> unsentByNetwork;
    for (const auto& [client, seat] : _staying) {
        all += client->Unsent();
        unsentByNetwork[seat.network] += client->Unsent();
    }
    if (all <= MostUnsent)
        return nullptr;
    const Connection* found = nullptr;
    std::tuple<ptrdiff_t, Connection::Clock::time_point> lowest;
    for (const auto& [client, seat] : _staying) {
        const std::tuple rank(-static_cast<ptrdiff_t>(unsentByNetwork[seat.network]), client->WaitsSince());
        if (client->Unsent() == 0 || client->WaitsSince() == Connection::Never || (found && rank >= lowest))
            continue;
        found = client;
        lowest = rank;
    }
    return found;
}

size_t Seats::CountOf(const std::string& network) const {
    return _countByNetwork.find(network)->second;
}

Seats::Networks::const_iterator Seats::Fullest() const {
    return std::ranges::max_element(_countByNetwork, {}, &Networks::value_type::second);
}

void Seats::Forget(const Connection& client) {
    if (const auto seat = _staying.find(&client); seat != _staying.end()) {
        Forget(seat->second.network);
        _staying.erase(seat);
    }
}

void Seats::Forget(const std::string& network) {
    if (const auto count = _countByNetwork.find(network); --count->second == 0)
        _countByNetwork.erase(count);
}

} // namespace warren
