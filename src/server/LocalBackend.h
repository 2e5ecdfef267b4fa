#pragma once

#include "server/Backend.h"
#include "server/HttpServer.h"

#include <filesystem>
#include <memory>
#include <string>

namespace warren {

// The backend as part of a program. It serves on its own threads as long as this object exists.
class LocalBackend {
public:
    struct Settings {
        Backend::Settings data; // whose `host` is that of `http`
        HttpServer::Settings http = {};
    };

    // Throws a std::exception whose text says why it can't serve.
    explicit LocalBackend(Settings settings);
    ~LocalBackend() { _backend->Stop(); }

    // What clients put before their paths.
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_http.Port()); }
    int Port() const { return _http.Port(); }
    std::string ReachableAddress() const { return _backend->Names().ReachableAddress(_http.Port()); }
    std::filesystem::path DamagedFile() const { return _backend->DamagedFile(); }

private:
    std::unique_ptr<Backend> _backend;
    HttpServer _http;
};

} // namespace warren
