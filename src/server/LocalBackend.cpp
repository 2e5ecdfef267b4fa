#include "server/LocalBackend.h"

#include <utility>

namespace warren {

namespace {

Backend::Settings ServedAt(const std::string& host, Backend::Settings settings) {
    settings.host = host;
    return settings;
}

} // namespace

// Opens the port first. If that fails, doesn't open the data, because the program that uses the port may also use the
// data.
LocalBackend::LocalBackend(Settings settings) : _http(settings.http) {
    _backend = std::make_unique<Backend>(ServedAt(settings.http.host, std::move(settings.data)));
    _http.Serve([this](const IncomingRequest& request) { return _backend->Answer(request); });
}

} // namespace warren
