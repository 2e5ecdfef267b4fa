#pragma once

#include "server/Connection.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

// The clients that have a thread each, those in line for one, and the memory of what comes from them and waits to be
// sent to them. When any of it gets scarce, the network that takes most of it makes room: by clients who keep us
// waiting, or by requests that wait themselves. Nobody is sent away while he is answered. On a poor line it takes
// seconds to send a request: half of the threads are for those, as many for each network.
//
// The line goes by arrival, but whoever comes again counts as coming two seconds later, and by ten times as long as his
// network has kept threads busy lately, up to a minute for the one that has done so most: whoever is new is before a
// thousand others, and a whole class before hundreds whose requests take long.
class Seats {
public:
    // `refuseOneOf` is for a request of this network that waits for its answer, if there is one.
    Seats(size_t count, size_t longestLine, std::function<void(const std::string& network)> refuseOneOf)
        : _count(count), _longestLine(longestLine), _refuseOneOf(std::move(refuseOneOf)) {}

    // New clients. Each gets a thread once one is free and nobody in line is before him.
    void Expect(std::vector<std::unique_ptr<Connection>> clients);

    // For each thread: whom it serves next. Null once they are closed.
    std::unique_ptr<Connection> Next();
    void Leave(const Connection& client);

    // He has asked something, and turns out to speak for somebody of this network. It keeps his thread busy until he is
    // answered.
    void BeginRequest(const Connection& client, const std::string& network);
    void EndRequest(const Connection& client);

    // Beyond the present request: false when somebody waits whose network has fewer seats, and when there is none left
    // for him while this client has had his for a while.
    bool MayStay(const Connection& client);

    // Whether there is memory for the body that he is about to send. If his own network takes most of it, nothing of a
    // long one is read, and he has to come again.
    bool MaySend(Connection& client);

    // Whenever somebody begins to keep us waiting, and when he does so while we hold something for him.
    void MakeRoom();
    bool HasLine() const { return _hasLine; }
    void SaveMemory();

    // No request is read any more; an answer still goes out.
    void Close();

    // Sends away who hasn't taken his answer by then: somebody may read it as slowly as he likes.
    void Empty(std::chrono::seconds time);

private:
    using Clock = Connection::Clock;
    using Networks = std::map<std::string, size_t, std::less<>>; // with how many clients each has here
    using Network = Networks::iterator;
    using SeatsByNetwork = std::unordered_map<std::string_view, size_t>;
    struct Seat {
        Network network;
        Clock::time_point since = Clock::now();
        int requests = 0;
        Clock::time_point busySince = Connection::Never;
        Clock::time_point countedUntil{}; // of that
    };
    struct Waiting {
        std::unique_ptr<Connection> client;
        Network network;
        bool hasAsked = false; // nobody else needs a thread yet
        Clock::time_point since = Clock::now();
        Clock::time_point place = since;
    };

    void Listen(Waiting& waiting);
    void LookAtLine();
    void Place(Waiting& waiting) const;
    void DropThoseWhoLeft();
    Waiting TakeLast();
    std::string WhoKeepsOthersWaiting() const; // a network; empty while there is room
    size_t CountMissing() const;               // for those in line
    template<class Filter> SeatsByNetwork CountSeats(Filter isAmong) const;
    size_t HalfOfSeats() const { return (_count + 1) / 2; }
    size_t CountWhole() const; // requests in line
    size_t CountReady() const; // in line, for a thread that is free
    size_t CountSlow() const;  // who have a thread and haven't sent their whole request
    static bool IsBusy(const Connection& client, const Seat& seat);
    const Connection* FindIdle() const;
    size_t HeldFor(Network network) const;
    const Connection* FindHeaviest() const;
    void SendAway(const Connection& client);
    void CountBusy(Seat& seat);
    void ForgetWhoWasBusy(Clock::time_point now);
    Clock::duration BusyLately(const std::string& network) const;
    Network Enter(const std::string& network);
    void Forget(const Connection& client);
    void Forget(Network network);

    const size_t _count;
    const size_t _longestLine;
    const std::function<void(const std::string& network)> _refuseOneOf;
    std::mutex _mutex;
    std::condition_variable _isExpected;
    std::condition_variable _hasLeft;
    std::vector<Waiting> _line;
    std::vector<Waiting> _gone; // to close what somebody has sent much to takes a while: not while others wait for that
    Clock::time_point _lineSeenAt;
    Clock::duration _mostBusy = std::chrono::seconds(1); // of the networks in it
    std::atomic<bool> _hasLine = false;
    std::map<const Connection*, Seat> _staying; // who has been sent away is gone from here, but still needs a moment
    Networks _networks;                         // of the line, too
    std::unordered_map<std::string, Clock::duration> _busyLately; // how long threads were, by network
    Clock::time_point _forgottenAt = Clock::now();
    bool _isClosed = false;
};

} // namespace warren
