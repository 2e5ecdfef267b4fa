#include "backend/ServerContext.h"

#include "backend/WebRequest.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/text/Terms.h"

namespace warren {

ServerContext& ServerContext::Instance() {
    static PerGame<ServerContext> context;
    return *context;
}

void ServerContext::Join(std::string_view address) {
    url = Url::ServerAddress(address);
    folder = std::filesystem::path("servers") / Url::Escape(std::string_view(url).substr(url.find("://") + 3));
}

std::string ServerContext::AddressOf(std::string_view place) const {
    return (place.starts_with('/') ? url : std::string()) + std::string(place);
}

std::filesystem::path ServerContext::FileOf(std::string_view name) const {
    return DataFolder::Path() / folder / name;
}

std::string ServerContext::Localized(std::string_view term) const {
    return std::string(terms ? terms->Get(term) : term);
}

} // namespace warren
