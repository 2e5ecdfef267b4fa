#include "server/LocalBackend.h"

#include <utility>

namespace warren {

namespace {

Backend::Settings ServedAt(const std::string& host, Backend::Settings settings) {
    settings.host = host;
    return settings;
}

} // namespace

// Opens the port first. If that fails, another program may be using the data, too, so it isn't opened.
LocalBackend::LocalBackend(Settings settings) : _http(settings.http) {
    _backend = std::make_unique<Backend>(ServedAt(settings.http.host, std::move(settings.data)));
    _http.Serve([this](const IncomingRequest& request) { return _backend->Answer(request); });
}

} // namespace warren
