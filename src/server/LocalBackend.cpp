#include "server/LocalBackend.h"

#include <utility>

namespace warren {

namespace {

Backend::Settings ServedAt(const std::string& host, Backend::Settings settings) {
    settings.host = host;
    return settings;
}

} // namespace

LocalBackend::LocalBackend(Settings settings)
    : _backend(ServedAt(settings.http.host, std::move(settings.data))),
      _http(
          settings.http, [this](const IncomingRequest& request) { return _backend.Answer(request); },
          [this](const std::string& network) { _backend.RefuseOneOf(network); }) {}

} // namespace warren
