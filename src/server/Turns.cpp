#include "server/Turns.h"

#include "server/Exchange.h"
#include "server/Refusal.h"

#include <algorithm>
#include <ctime>
#include <malloc.h>
#include <string_view>
#include <utility>

namespace warren {

namespace {

constexpr std::chrono::seconds ToMistype{10}; // then he tries again at once
constexpr std::chrono::seconds MostOfPasswords{8};
constexpr int TimesAsLong = 100;

// How long the processor has worked for this thread. It isn't his fault when it is taken away from him meanwhile.
std::chrono::nanoseconds WorkOfThread() {
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

// What long texts have taken lies between what others keep. The system wouldn't get it back, and the next one might
// take more.
void GiveMemoryBack() {
    constexpr size_t Much = 16 << 20;
    if (::mallinfo2().fordblks > Much)
        ::malloc_trim(0);
}

} // namespace

void Turns::Settle(Clock::time_point& place, Clock::duration length, Clock::duration most) {
    const Clock::time_point now = Clock::now();
    place = std::min(std::max(place, now) + length, now + most);
}

// Whoever has had nothing lately needn't be known.
Turns::Settled& Turns::Find(Known& known, const std::string& who) {
    constexpr size_t Most = 10'000;
    if (known.size() >= Most) {
        std::erase_if(known, [now = Clock::now()](const auto& entry) { return entry.second->HavePassed(now); });
        if (known.size() >= Most)
            known.clear();
    }
    Settled& settled = known[who];
    if (!settled)
        settled = std::make_shared<Places>();
    return settled;
}

// Others may wait for what he has already. Then he comes when they would, or his neighbours would wait for him. The
// more he has had meanwhile the later: four can have texts at a time, and whoever comes isn't to wait until all have
// ended.
Turns::Clock::time_point Turns::PlaceOf(const Turn& turn) const {
    Clock::time_point place = turn.OwnPlace();
    if (turn._asker.HasNothing())
        return place;
    for (const Turn* other : _line) {
        if (turn._asker.Has(other->_what))
            place = std::min(place, other->OwnPlace() + 5 * turn._asker._work);
    }
    return place;
}

Turns::Turn* Turns::FirstInLine(Of what) const {
    Turn* next = nullptr;
    Clock::time_point first = Clock::time_point::max();
    for (Turn* turn : _line) {
        const Clock::time_point place = PlaceOf(*turn);
        if (turn->_what != what || place >= first)
            continue;
        next = turn;
        first = place;
    }
    return next && what == Of::Passwords ? FirstOfNeighbours(*next) : next;
}

// Whoever returns takes the place of the first of his network.
Turns::Turn* Turns::FirstOfNeighbours(Turn& next) const {
    const auto returning = std::ranges::find_if(_line, [&](const Turn* turn) {
        return turn->_what == next._what && turn->_asker._request.network == next._asker._request.network &&
               turn->_asker.IsReturning();
    });
    return returning != _line.end() ? *returning : &next;
}

// Those who have left meanwhile only hold their threads.
void Turns::CallNext(Of what) {
    while (Turn* next = FirstInLine(what)) {
        if (FreeOf(what) < next->_count)
            return;
        if (next->_hasBegun || !next->_asker._request.hasLeft()) {
            next->_isCalled = true;
            next->_wakes.notify_one();
            return;
        }
        next->Refuse();
    }
}

// Of those who wait to begin.
template<class Filter> Turns::Turn* Turns::LastInLine(Filter isAmong) const {
    Turn* last = nullptr;
    for (Turn* turn : _line) {
        if (!turn->_hasBegun && isAmong(*turn) && (!last || PlaceOf(*turn) > PlaceOf(*last)))
            last = turn;
    }
    return last;
}

void Turns::SendAway(const std::string& network) {
    constexpr std::chrono::milliseconds Soon{500};
    constexpr std::chrono::seconds SoonForData{2}; // others than a whole school that saves have had it for long
    const std::lock_guard lock(_mutex);
    const auto findLast = [&](auto isAmong) {
        return LastInLine([&](const Turn& turn) { return turn._asker._request.network == network && isAmong(turn); });
    };
    Turn* last = findLast([](const Turn& turn) { return turn._asker._request.hasLeft(); });
    if (!last)
        last = findLast([this, soon = Clock::now() + Soon, soonForData = Clock::now() + SoonForData](const Turn& turn) {
            return PlaceOf(turn) > (turn._what == Of::Data ? soonForData : soon);
        });
    if (last)
        last->Refuse();
}

// Texts and answers take memory until it is their turn, and texts are read before whoever comes then. Whoever has most
// there makes way first, or others would find the line full for ever. Nobody while there is room.
Turns::Turn* Turns::FindTooMuch(Of texts) const {
    const size_t mayWait = (texts == Of::Texts ? 32 : 8) << 20; // hundreds of levels; an answer then goes as it is
    const auto waits = [texts](const Turn& turn) { return turn._what == texts && !turn._hasBegun; };
    std::unordered_map<std::string_view, size_t> bytesByNetwork;
    size_t all = 0;
    size_t most = 0;
    for (const Turn* turn : _line) {
        if (!waits(*turn))
            continue;
        all += turn->_size;
        most = std::max(most, bytesByNetwork[turn->_asker._request.network] += turn->_size);
    }
    if (all <= mayWait)
        return nullptr;
    return LastInLine(
        [&](const Turn& turn) { return waits(turn) && bytesByNetwork[turn._asker._request.network] == most; });
}

// Each holds a thread as long as he waits, and those who only look in would find none. Whoever has given most passwords
// lately makes way first, however long he has waited, and of a network rather one who doesn't return. But some of each
// stay: a school may just have come as a whole.
Turns::Turn* Turns::FindTooManyPasswords() const {
    constexpr size_t Most = 128;
    const auto waits = [](const Turn& turn) { return turn._what == Of::Passwords && !turn._hasBegun; };
    std::unordered_map<std::string_view, size_t> countByNetwork;
    size_t all = 0;
    for (const Turn* turn : _line) {
        if (!waits(*turn))
            continue;
        ++all;
        ++countByNetwork[turn->_asker._request.network];
    }
    if (all <= Most)
        return nullptr;
    const size_t staying = Most * 3 / 4 / countByNetwork.size();
    const auto rank = [](const Turn& turn) {
        return std::pair(turn._asker.SettledFor(Of::Passwords), !turn._asker.IsReturning());
    };
    Turn* last = nullptr;
    for (Turn* turn : _line) {
        if (waits(*turn) && countByNetwork[turn->_asker._request.network] > staying &&
            (!last || rank(*turn) >= rank(*last)))
            last = turn;
    }
    return last;
}

Turns::Turn* Turns::FindTooMany(Of what) const {
    if (what == Of::Data)
        return nullptr;
    return what == Of::Passwords ? FindTooManyPasswords() : FindTooMuch(what);
}

Turns::Asker::Asker(Turns& turns, const IncomingRequest& request, std::string token)
    : _turns(turns), _request(request), _token(std::move(token)) {
    const std::lock_guard lock(turns._mutex);
    _network = Find(turns._networks, request.network);
    const auto player = turns._playersByToken.find(_token);
    _isKnown = player != turns._playersByToken.end();
    _player = _isKnown ? player->second : Find(turns._players, request.network);
}

Turns::Asker::~Asker() {
    if (_passwords == Clock::duration())
        return;
    const std::lock_guard lock(_turns._mutex);
    Settle(_network->forPasswords, TimesAsLong * _passwords, TimesAsLong * MostOfPasswords);
}

void Turns::Asker::Is(const std::string& player) {
    if (!_isKnown && !player.empty())
        Becomes(player, _token);
}

void Turns::Asker::Becomes(const std::string& player, const std::string& token) {
    const std::lock_guard lock(_turns._mutex);
    _player = Find(_turns._players, player);
    Find(_turns._playersByToken, token) = _player;
    _isKnown = true;
}

void Turns::Asker::ReturnsTo(const std::string& player) {
    const std::lock_guard lock(_turns._mutex);
    _player = Find(_turns._players, player);
    _isReturning = true;
}

void Turns::Asker::HasProved(const std::string& player) {
    if (!_turns._proofs.Try(player))
        return;
    if (_turns._proofsOfNetwork.Try(_request.network)) {
        const std::lock_guard lock(_turns._mutex);
        _network->forPasswords -= TimesAsLong * _passwords; // he may have mistyped it before
    }
    _passwords = {};
}

// Not again and again.
bool Turns::Asker::IsReturning() const {
    return _isReturning && _player->forPasswords <= Clock::now() + ToMistype;
}

// A stranger may have done nothing yet, and there is little that he can do with the data, so other strangers don't hold
// him up there; nor where he gives his password, as a whole class may after a restart: some of it mistype theirs.
Turns::Clock::time_point Turns::Asker::SettledFor(Of what) const {
    const auto free = what == Of::Passwords ? ToMistype : ToMistype.zero();
    const bool isAnybody = what == Of::Texts || _isKnown;
    return (isAnybody ? std::max(_network->For(what), _player->For(what)) : _network->For(what)) - free;
}

// What he has had adds up, or many short turns would go before whoever has had a long one. But not for long: a few
// moments after he has stopped he holds up nobody any more, and is held up by nobody. His network never comes as late
// as he does, so he doesn't hold up his neighbours either. Of passwords more is remembered: whoever never stops
// guessing makes way for all others. There his network pays as much, but only for those that were nobody's.
void Turns::Asker::Pay(Of what, Clock::duration work) {
    constexpr Clock::duration Longest = std::chrono::seconds(1);
    const Clock::duration length = std::min(work, Longest);
    _work += length;
    if (what == Of::Passwords) {
        Settle(_player->forPasswords, TimesAsLong * length, TimesAsLong * MostOfPasswords);
        _passwords += length;
        return;
    }
    constexpr std::chrono::milliseconds NotForLong{2500}; // whoever has sent a long report soon saves his win
    Settle(_player->forOthers, TimesAsLong * length, NotForLong);
    Settle(_network->forOthers, TimesAsLong * length / 5, std::chrono::milliseconds(2000));
}

Turns::Turn::Turn(Asker& asker, Of what, size_t size)
    : _asker(asker), _what(what), _size(size), _count(what == Of::Texts ? std::max(size, LeastOfText) : 1) {
    Begin();
}

Turns::Turn::~Turn() {
    constexpr size_t Long = 512 << 10;
    if (_isHis)
        End();
    if (_what == Of::Texts && _size > Long)
        GiveMemoryBack();
}

// To log in may take several passwords. Whoever has waited for the first isn't behind those who have come since. Nor is
// anybody for very long: a whole class may have mistyped theirs, while few guess as often as it.
Turns::Clock::time_point Turns::Turn::OwnPlace() const {
    constexpr std::chrono::seconds Longest{10};
    const Clock::time_point place = std::max(_since, _asker.SettledFor(_what));
    return _what == Of::Passwords ? std::min({place, _since + Longest, _asker._placeForPasswords}) : place;
}

void Turns::Turn::Pause(const std::function<void()>& work) {
    End();
    work();
    Begin();
}

void Turns::Turn::WorkAlone(const std::function<void()>& work) const {
    const std::lock_guard lock(_asker._turns._workWithMuch);
    work();
    GiveMemoryBack();
}

// Whoever comes just when it is free needn't wait until the one who was called is awake, unless that one is far ahead
// of him. Otherwise every call would wait for a thread to wake up, and many players would get half as much done.
//
// A long text pays in advance, also for what is done with it then: nobody waits behind it who has little to say.
void Turns::Turn::Begin() {
    constexpr std::chrono::milliseconds Far{100};
    constexpr std::chrono::milliseconds ForMostOfTexts{10'000};
    Turns& turns = _asker._turns;
    std::unique_lock lock(turns._mutex);
    _asker._textSize = std::max(_asker._textSize, _size);
    _since = Clock::now() + ForMostOfTexts * _asker._textSize / MostOfTexts;
    const Turn* next = turns.FirstInLine(_what);
    if (turns.FreeOf(_what) < _count || (next && turns.PlaceOf(*next) + Far < turns.PlaceOf(*this))) {
        turns._line.push_back(this);
        while (Turn* last = turns.FindTooMany(_what))
            last->Refuse();
        do {
            _isCalled = false;
            _wakes.wait(lock, [this] { return _isCalled || _isRefused; });
            if (_isRefused) {
                turns.CallNext(_what);                     // he may have been called just before
                throw Refusal{429, "Errors/SERVER_FAULT"}; // he may have tried only once
            }
        } while (turns.FreeOf(_what) < _count);
        std::erase(turns._line, this);
    }
    if (_what == Of::Passwords)
        _asker._placeForPasswords = OwnPlace();
    _workBefore = WorkOfThread();
    _isHis = _hasBegun = true;
    ++_asker._has[static_cast<size_t>(_what)];
    turns.FreeOf(_what) -= _count;
    turns.CallNext(_what); // there may be another one
}

void Turns::Turn::End() {
    const std::lock_guard lock(_asker._turns._mutex);
    _asker.Pay(_what, WorkOfThread() - _workBefore);
    _isHis = false;
    --_asker._has[static_cast<size_t>(_what)];
    _asker._turns.FreeOf(_what) += _count;
    _asker._turns.CallNext(_what);
}

void Turns::Turn::Refuse() {
    std::erase(_asker._turns._line, this);
    _isRefused = true;
    _wakes.notify_one();
}

} // namespace warren
