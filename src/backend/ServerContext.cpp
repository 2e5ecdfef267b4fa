/*
 * Keeps track of which backend the game talks to and derives addresses and file paths from it.
 * Join() sets the address and the data folder together, while MoveTo() changes only the address,
 * so the login and cached files remain in use.
 */
#include "backend/ServerContext.h"

#include "backend/OwnMachine.h"
#include "backend/WebRequest.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/text/Terms.h"

#include <algorithm>
#include <vector>

namespace warren {

ServerContext& ServerContext::Instance() {
    static PerGame<ServerContext> context;
    return *context;
}

// Switches to this server. If the server was already used under another name of this machine, such as "localhost",
// reuses its data folder.
void ServerContext::Join(std::string_view address) {
    url = Url::ServerAddress(address);
    // Skips the scheme, so that only the host and port decide the folder, and HTTP and HTTPS share
    // it.
    const std::vector<std::string> same = OwnMachine::AddressesOf(std::string_view(url).substr(url.find("://") + 3));
    const auto folderOf = [](const std::string& host) { return "servers" / std::filesystem::path(Url::Escape(host)); };
    const auto known = std::ranges::find_if(same, [&](const std::string& host) {
        std::error_code ignored;
        return std::filesystem::exists(DataFolder::Path() / folderOf(host), ignored);
    });
    // Without an existing folder, the first name is used, so the list must not be empty.
    folder = folderOf(known == same.end() ? same.front() : *known);
}

bool ServerContext::MoveTo(std::string_view address) {
    if (!address.starts_with("https://") || address == url)
        return false;
    // Joins on a temporary context, so that a refused address leaves this one untouched.
    ServerContext there;
    there.Join(address);
    if (there.folder != folder)
        return false;
    url = there.url;
    return true;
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
