#include "backend/ServerContext.h"

#include "engine/text/Terms.h"

namespace warren {

ServerContext& ServerContext::Instance() {
    static ServerContext context;
    return context;
}

std::string ServerContext::AddressOf(std::string_view place) const {
    return (place.starts_with('/') ? url : std::string()) + std::string(place);
}

std::string ServerContext::Localized(std::string_view term) const {
    return std::string(terms ? terms->Get(term) : term);
}

} // namespace warren
