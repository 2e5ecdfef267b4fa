#pragma once

#include "server/Connection.h"

#include <atomic>
#include <cstddef>
#include <mutex>
#include <set>

namespace warren {

// The clients that have a thread. When more want one, somebody who keeps us waiting makes room: rather one who has
// never sent a whole request, then one of the network that has most clients here, then the one who has been silent for
// longest. Nobody is sent away while he is answered.
class Seats {
public:
    explicit Seats(size_t count) : _count(count) {}

    void Expect(); // a new client, who gets his thread when one is free

    // False once they are closed.
    bool Take(Connection& connection);
    void Leave(Connection& connection);

    // Whenever somebody begins to keep us waiting.
    void MakeRoom();

    // No request is read any more; an answer still goes out.
    void Close();

private:
    Connection* FindIdle() const;

    const size_t _count;
    std::mutex _mutex;
    std::set<Connection*> _staying; // those who have been sent away still need a moment
    std::atomic<size_t> _expected = 0;
    bool _isClosed = false;
};

} // namespace warren
