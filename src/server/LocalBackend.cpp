#include "server/LocalBackend.h"

#include <utility>

namespace warren {

namespace {

Backend::Settings ServedAt(const std::string& host, Backend::Settings settings) {
    settings.host = host;
    return settings;
}

} // namespace

// Where the port is taken, the data may be, too: nothing of it is touched before.
LocalBackend::LocalBackend(Settings settings) : _http(settings.http) {
    _backend = std::make_unique<Backend>(ServedAt(settings.http.host, std::move(settings.data)));
    _http.Serve([this](const IncomingRequest& request) { return _backend->Answer(request); });
}

} // namespace warren
