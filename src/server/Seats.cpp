#include "server/Seats.h"

#include <algorithm>
#include <sys/socket.h>
#include <tuple>
#include <utility>

namespace warren {

// Whose request waits for its answer keeps a thread busy, too.
void Seats::Expect(std::vector<std::unique_ptr<Connection>> clients) {
    std::string refused;
    std::vector<Waiting> gone;
    size_t ready = 0;
    {
        const std::lock_guard lock(_mutex);
        for (std::unique_ptr<Connection>& client : clients) {
            const Network ofSocket = Enter(client->Network());
            _line.push_back({std::move(client), ofSocket});
            Listen(_line.back());
            Place(_line.back());
            _hasLine = true;
            if (_line.size() > _longestLine)
                LookAtLine();
            if (_line.size() > _longestLine)
                _gone.push_back(TakeLast());
        }
        LookAtLine();
        gone.swap(_gone);
        refused = WhoKeepsOthersWaiting();
        ready = std::min(CountReady(), _count);
    }
    for (size_t i = 0; i < ready; ++i)
        _isExpected.notify_one();
    MakeRoom();
    if (!refused.empty())
        _refuseOneOf(refused);
}

// Whether he has asked something yet, and for whom: all who come through a proxy seem to be in one network before.
void Seats::Listen(Waiting& waiting) {
    if (waiting.hasAsked || !waiting.client->HasAsked())
        return;
    Forget(std::exchange(waiting.network, Enter(waiting.client->Network())));
    waiting.hasAsked = true;
}

// Tells who in it has asked something, and when he is next. Not for each who is served: that would take longer than to
// serve him.
void Seats::LookAtLine() {
    const std::chrono::milliseconds often(10 + _line.size() / 20); // a long one takes long
    const Clock::time_point now = Clock::now();
    if (now - _lineSeenAt < often)
        return;
    _lineSeenAt = now;
    for (auto& [client, seat] : _staying)
        CountBusy(seat);
    _mostBusy = std::chrono::seconds(1);
    for (Waiting& waiting : _line) {
        Listen(waiting);
        _mostBusy = std::max(_mostBusy, BusyLately(waiting.network->first));
    }
    std::ranges::for_each(_line, [this](Waiting& waiting) { Place(waiting); });
    if (_line.size() > _longestLine / 2)
        DropThoseWhoLeft();
}

// Whoever comes, too: else hundreds would leave and come again, to be next until we look at the line.
void Seats::Place(Waiting& waiting) const {
    constexpr Clock::duration Again = std::chrono::seconds(2);
    constexpr int TimesBusy = 10;
    constexpr Clock::duration Longest = std::chrono::minutes(1); // so nobody waits for ever
    const Clock::duration busy = std::min(BusyLately(waiting.network->first), _mostBusy);
    const Clock::duration share = Longest / 1000 * (1000 * busy / _mostBusy);
    if (waiting.hasAsked && busy > Clock::duration())
        waiting.place = waiting.since + Again + std::min(TimesBusy * busy, share);
}

// Who tears off thousands of connections would fill the line with them.
void Seats::DropThoseWhoLeft() {
    const auto gone = std::ranges::partition(_line, [](const Waiting& waiting) { return !waiting.client->HasLeft(); });
    for (Waiting& waiting : gone) {
        Forget(waiting.network);
        _gone.push_back(std::move(waiting));
    }
    _line.erase(gone.begin(), gone.end());
    _hasLine = !_line.empty();
}

// Each in it takes one of the files that may be open at once. Rather one of a network that has more clients here than
// others, then one who has had time to ask something, then one of the network that has most, and there one who hasn't
// asked yet.
Seats::Waiting Seats::TakeLast() {
    constexpr std::chrono::seconds Patience{1};
    const Clock::time_point silent = Clock::now() - Patience;
    const size_t average = (_line.size() + _staying.size()) / _networks.size();
    const auto last = std::ranges::max_element(_line, {}, [&](const Waiting& each) {
        const size_t clients = each.network->second;
        const bool isSilent = !each.hasAsked && each.place < silent;
        return std::tuple(clients > average, isSilent, clients, !each.hasAsked, each.place);
    });
    Forget(last->network);
    Waiting taken = std::move(*last);
    _line.erase(last);
    return taken;
}

size_t Seats::CountWhole() const {
    return static_cast<size_t>(std::ranges::count_if(_line, &Waiting::hasAsked));
}

// Half of all threads are for whole requests. Whoever sends slowly loses nothing by staying in line until he has.
size_t Seats::CountReady() const {
    const size_t whole = CountWhole();
    return whole + std::min(_line.size() - whole, HalfOfSeats() - std::min(HalfOfSeats(), CountSlow()));
}

size_t Seats::CountSlow() const {
    return static_cast<size_t>(std::ranges::count_if(_staying, [](const auto& staying) {
        const auto& [client, seat] = staying;
        return !IsBusy(*client, seat) && (client->IsAmidRequest() || !client->HasBeenAnswered());
    }));
}

bool Seats::IsBusy(const Connection& client, const Seat& seat) {
    return seat.busySince != Connection::Never && client.WaitsSince() == Connection::Never;
}

std::unique_ptr<Connection> Seats::Next() {
    std::vector<Waiting> gone;
    std::unique_lock lock(_mutex);
    do {
        _isExpected.wait(lock, [this] { return _isClosed || CountReady() > 0; });
        if (_isClosed)
            return nullptr;
        LookAtLine();
    } while (_line.empty());
    gone.swap(_gone);
    const auto next =
        std::ranges::min_element(_line, {}, [](const Waiting& each) { return std::pair(!each.hasAsked, each.place); });
    Listen(*next);
    std::unique_ptr<Connection> client = std::move(next->client);
    _staying.emplace(client.get(), Seat{next->network});
    _line.erase(next);
    _hasLine = !_line.empty();
    const std::string refused = WhoKeepsOthersWaiting();
    lock.unlock();
    if (!refused.empty())
        _refuseOneOf(refused);
    return client;
}

// The network that has most seats, not most clients: those in line have no request that could be refused. Somebody may
// have come for whom a seat was made, but had not asked anything yet when it was free. Nobody is refused while half of
// those who aren't slow only keep us waiting: they make room within a second.
std::string Seats::WhoKeepsOthersWaiting() const {
    if (CountMissing() == 0)
        return {};
    constexpr std::chrono::milliseconds Moment{100}; // others have just got a thread, and may have more to send
    const auto isBusy = [before = Clock::now() - Moment](const auto& staying) {
        const auto& [client, seat] = staying;
        return IsBusy(*client, seat) && seat.busySince < before;
    };
    if (2 * static_cast<size_t>(std::ranges::count_if(_staying, isBusy)) <= _count - std::min(_count, CountSlow()))
        return {};
    const SeatsByNetwork busy = CountSeats(isBusy);
    const auto most = std::ranges::max_element(busy, {}, [](const auto& network) { return network.second; });
    const bool isAnybodyKept = std::ranges::any_of(_line, [&](const Waiting& each) {
        const auto own = busy.find(each.network->first);
        return each.hasAsked && (own == busy.end() || own->second < most->second);
    });
    return isAnybodyKept ? std::string(most->first) : std::string();
}

// Half a request is worth no seat that somebody else has. Else whoever sends hundreds of them would have all others cut
// off whose lines are slow.
size_t Seats::CountMissing() const {
    const size_t whole = CountWhole();
    return whole - std::min(whole, _count - std::min(_count, _staying.size()));
}

template<class Filter> Seats::SeatsByNetwork Seats::CountSeats(Filter isAmong) const {
    SeatsByNetwork seats;
    for (const auto& staying : _staying) {
        if (isAmong(staying))
            ++seats[staying.second.network->first];
    }
    return seats;
}

void Seats::Leave(const Connection& client) {
    const std::lock_guard lock(_mutex);
    Forget(client);
    _hasLeft.notify_all();
}

void Seats::BeginRequest(const Connection& client, const std::string& network) {
    const std::lock_guard lock(_mutex);
    const auto found = _staying.find(&client);
    if (found == _staying.end())
        return;
    Seat& seat = found->second;
    ++seat.requests;
    seat.busySince = seat.countedUntil = Clock::now();
    if (seat.network->first != network)
        Forget(std::exchange(seat.network, Enter(network)));
}

void Seats::EndRequest(const Connection& client) {
    const std::lock_guard lock(_mutex);
    const auto found = _staying.find(&client);
    if (found == _staying.end())
        return;
    CountBusy(found->second);
    found->second.busySince = Connection::Never;
}

bool Seats::MayStay(const Connection& client) {
    constexpr std::chrono::milliseconds While{250};
    constexpr int ToGetIntoTheGame = 5; // requests
    constexpr std::chrono::seconds Long{1};
    if (!_hasLine)
        return true;
    const std::lock_guard lock(_mutex);
    const auto found = _staying.find(&client);
    if (found == _staying.end())
        return false;
    const Seat& seat = found->second;
    const bool isFull = _line.size() + _staying.size() > _count;
    if (isFull && Clock::now() - seat.since > (seat.requests > ToGetIntoTheGame ? While : Long))
        return false;
    return std::ranges::none_of(
        _line, [&seat](const Waiting& waiting) { return waiting.network->second < seat.network->second; });
}

void Seats::MakeRoom() {
    if (!_hasLine)
        return;
    const std::lock_guard lock(_mutex);
    LookAtLine();
    for (size_t missing = CountMissing(); missing > 0; --missing) {
        const Connection* idle = FindIdle();
        if (!idle)
            return;
        SendAway(*idle);
    }
}

bool Seats::MaySend(Connection& client) {
    if (!client.HasLongBody()) {
        client.CountBody(true);
        return true;
    }
    {
        const std::lock_guard lock(_mutex);
        client.CountBody(true);
        const Connection* heaviest = FindHeaviest();
        const auto seat = _staying.find(&client);
        if (heaviest && seat != _staying.end() &&
            HeldFor(seat->second.network) >= HeldFor(_staying.at(heaviest).network)) {
            client.CountBody(false);
            return false;
        }
    }
    SaveMemory();
    return true;
}

void Seats::SaveMemory() {
    std::vector<std::string> refused;
    {
        const std::lock_guard lock(_mutex);
        while (const Connection* heaviest = FindHeaviest()) {
            if (heaviest->WaitsSince() == Connection::Never)
                refused.push_back(_staying.at(heaviest).network->first);
            SendAway(*heaviest);
        }
    }
    for (const std::string& network : refused)
        _refuseOneOf(network);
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

void Seats::Empty(std::chrono::seconds time) {
    std::unique_lock lock(_mutex);
    _hasLeft.wait_for(lock, time, [this] { return _staying.empty(); });
    for (const auto& [client, seat] : _staying)
        client->HangUp();
}

// Rather one who has his last answer, then one who has never sent a whole request, then one of the network that has
// most clients here, then the one who has been silent for longest. A second is allowed to all, but only a moment to a
// network that has half of the seats: all who come through a proxy seem to be in one until they ask. Whoever is amid a
// request may take his time, unless there are very many and most are of his network.
const Connection* Seats::FindIdle() const {
    constexpr std::chrono::seconds Patience{1};
    constexpr std::chrono::milliseconds Moment{250}; // to send what he has come for
    constexpr std::chrono::milliseconds ToRead{20};
    const Clock::time_point now = Clock::now();
    const Connection* found = nullptr;
    std::tuple<bool, bool, ptrdiff_t, Clock::time_point> lowest;
    const SeatsByNetwork seats = CountSeats([](const auto&) { return true; });
    const size_t share = HalfOfSeats() / std::max<size_t>(_networks.size(), 1);
    const bool areFew = CountSlow() <= HalfOfSeats();
    for (const auto& [client, seat] : _staying) {
        const Clock::time_point since = client->WaitsSince();
        const size_t count = seat.network->second;
        const bool isCrowd = count > _count / 2 && client->Unsent() == 0;
        const bool isLeaving = client->IsLeaving();
        const bool mayWait = now - since < (isLeaving ? ToRead : isCrowd ? Moment : Patience);
        const std::tuple rank(!isLeaving, client->HasBeenAnswered(), -static_cast<ptrdiff_t>(count), since);
        const bool isOnPoorLine = client->IsAmidRequest() && (areFew || seats.at(seat.network->first) <= share);
        if (since == Connection::Never || mayWait || isOnPoorLine || (found && rank >= lowest))
            continue;
        found = client;
        lowest = rank;
    }
    return found;
}

size_t Seats::HeldFor(Network network) const {
    size_t held = 0;
    for (const auto& [client, seat] : _staying)
        held += seat.network == network ? client->Held() : 0;
    return held;
}

// Of the network for which we hold most, the one for whom it is most, or who has let us wait for longest. Nobody while
// there is enough memory.
const Connection* Seats::FindHeaviest() const {
    constexpr size_t MostHeld = 32 << 20;
    size_t all = 0;
    for (const auto& [client, seat] : _staying)
        all += client->Held();
    if (all <= MostHeld)
        return nullptr;
    std::map<std::string_view, size_t> heldByNetwork;
    for (const auto& [client, seat] : _staying)
        heldByNetwork[seat.network->first] += client->Held();
    const auto rank = [&heldByNetwork](const auto& staying) {
        const auto& [client, seat] = staying;
        return std::tuple(-static_cast<ptrdiff_t>(heldByNetwork[seat.network->first]),
                          -static_cast<ptrdiff_t>(client->Held()), client->WaitsSince());
    };
    return std::ranges::min_element(_staying, {}, rank)->first;
}

// Until now.
void Seats::CountBusy(Seat& seat) {
    if (seat.busySince == Connection::Never)
        return;
    const Clock::time_point now = Clock::now();
    _busyLately[seat.network->first] += now - seat.countedUntil;
    seat.countedUntil = now;
    ForgetWhoWasBusy(now);
}

// Little by little, and for all alike. Otherwise everybody in line who had been passed over for long would be next at
// the same moment, before whoever comes.
void Seats::ForgetWhoWasBusy(Clock::time_point now) {
    constexpr std::chrono::seconds Often{1};
    constexpr int Part = 20; // each time
    constexpr size_t Most = 10'000;
    if (now - _forgottenAt < Often && _busyLately.size() < Most)
        return;
    _forgottenAt = now;
    for (auto& [network, busy] : _busyLately)
        busy -= busy / Part;
    const Clock::duration hardly = std::chrono::milliseconds(_busyLately.size() < Most ? 1 : 1000);
    std::erase_if(_busyLately, [hardly](const auto& known) { return known.second < hardly; });
}

Seats::Clock::duration Seats::BusyLately(const std::string& network) const {
    const auto found = _busyLately.find(network);
    return found != _busyLately.end() ? found->second : Clock::duration();
}

Seats::Network Seats::Enter(const std::string& network) {
    const Network entered = _networks.try_emplace(network).first;
    ++entered->second;
    return entered;
}

void Seats::Forget(const Connection& client) {
    const auto seat = _staying.find(&client);
    if (seat == _staying.end())
        return;
    CountBusy(seat->second);
    Forget(seat->second.network);
    _staying.erase(seat);
}

void Seats::Forget(Network network) {
    if (--network->second == 0)
        _networks.erase(network);
}

} // namespace warren
