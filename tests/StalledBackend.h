/*
 * Puts a gate between a real backend and its HTTP server. Each request passes through Answer(),
 * which lets the backend work first and then waits while the flag is set. Hold() and LetGo()
 * change that flag under the mutex.
 */
#pragma once

#include "server/Backend.h"
#include "server/HttpServer.h"

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <string>

namespace warren {

// Test backend that carries out every request, but holds back the responses between Hold() and LetGo().
class StalledBackend {
public:
    explicit StalledBackend(const std::filesystem::path& folder) : _backend({.folder = folder, .admins = {}}) {}
    // Wakes the handlers that still wait, before the members they use are destroyed.
    ~StalledBackend() { LetGo(); }

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_http.Port()); }

    void Hold() { Set(true); }
    void LetGo() { Set(false); }

private:
    void Set(bool isHolding) {
        const std::scoped_lock lock(_mutex);
        _isHolding = isHolding;
        _change.notify_all();
    }
    OutgoingResponse Answer(const IncomingRequest& request) {
        // Runs before the lock is taken, so the request takes effect even while its response is
        // held back.
        OutgoingResponse response = _backend.Answer(request);
        std::unique_lock lock(_mutex);
        _change.wait(lock, [this] { return !_isHolding; });
        return response;
    }

    std::mutex _mutex;
    std::condition_variable _change;
    bool _isHolding = false;
    Backend _backend;
    // Must stay the last member: it is then destroyed first, while the backend and the mutex that
    // its handler uses still exist.
    HttpServer _http{{}, [this](const IncomingRequest& request) { return Answer(request); }};
};

} // namespace warren
