#include "server/LocalBackend.h"

#include <utility>

namespace warren {

LocalBackend::LocalBackend(Settings settings)
    : _backend(std::move(settings.data)),
      _http(settings.http, [this](const IncomingRequest& request) { return _backend.Answer(request); }) {}

} // namespace warren
