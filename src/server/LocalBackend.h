#pragma once

#include "server/Backend.h"
#include "server/HttpServer.h"

#include <filesystem>
#include <memory>
#include <string>

namespace warren {

// Runs the backend inside another program, on threads of its own, as long as this object exists.
class LocalBackend {
public:
    struct Settings {
        Backend::Settings data; // its `host` is replaced by that of `http`
        HttpServer::Settings http = {};
    };

    // Throws a std::exception that says why the backend can't run.
    explicit LocalBackend(Settings settings);
    ~LocalBackend() { _backend->Stop(); }

    // The beginning of all URLs of this backend, for clients on this machine.
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_http.Port()); }
    int Port() const { return _http.Port(); }
    std::string ReachableAddress() const { return _backend->Names().ReachableAddress(_http.Port()); }
    std::filesystem::path DamagedFile() const { return _backend->DamagedFile(); }

private:
    std::unique_ptr<Backend> _backend;
    HttpServer _http;
};

} // namespace warren
