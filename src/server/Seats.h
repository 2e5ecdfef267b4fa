#pragma once

#include "server/Connection.h"

#include <atomic>
#include <condition_variable>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace warren {

// The clients that have a thread each, those in line for one, and the memory of what waits to be sent to them. When any
// of it gets scarce, the network that takes most of it makes room: by clients who keep us waiting, or by requests that
// wait themselves. Nobody is sent away while he is answered.
class Seats {
public:
    // `refuseOneOf` is for a request of this network that waits for its answer, if there is one.
    Seats(size_t count, std::function<void(const std::string& network)> refuseOneOf)
        : _count(count), _refuseOneOf(std::move(refuseOneOf)) {}

    // A new client, who gets a thread once one is free and nobody in line is of a network that has fewer here.
    void Expect(std::unique_ptr<Connection> client);

    // For each thread: whom it serves next. Null once they are closed.
    std::unique_ptr<Connection> Next();
    void Leave(const Connection& client);

    // He turns out to speak for somebody of this network.
    void Move(const Connection& client, const std::string& network);

    // Beyond the present request: false when somebody waits whose network has fewer seats, and when there is none left
    // for him while this client has had his for a while.
    bool MayStay(const Connection& client);

    // Whenever somebody begins to keep us waiting, and when he does so with an answer that he doesn't take.
    void MakeRoom();
    void SaveMemory();

    // No request is read any more; an answer still goes out.
    void Close();

private:
    struct Seat {
        std::string network;
        Connection::Clock::time_point since = Connection::Clock::now();
    };
    using Networks = std::map<std::string, size_t, std::less<>>;

    void ShortenLine();
    const Connection* FindIdle() const;
    const Connection* FindSlowest() const;
    void SendAway(const Connection& client);
    size_t CountOf(const std::string& network) const;
    Networks::const_iterator Fullest() const;
    void Forget(const Connection& client);
    void Forget(const std::string& network);

    const size_t _count;
    const std::function<void(const std::string& network)> _refuseOneOf;
    std::mutex _mutex;
    std::condition_variable _isExpected;
    std::vector<std::unique_ptr<Connection>> _line;
    std::atomic<bool> _hasLine = false;
    std::map<const Connection*, Seat> _staying; // who has been sent away is gone from here, but still needs a moment
    Networks _countByNetwork;                   // of the line, too
    bool _isClosed = false;
};

} // namespace warren
