#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace warren {

class Terms;

// The current backend, and the data that every request needs. There is one instance, used only on the main thread.
class ServerContext {
public:
    // The address of the backend. Paths, which begin with "/", are appended to it.
    std::string url = "http://127.0.0.1:8080";

    // The folder for all data that belongs to this backend, relative to the data folder: the login, the device token
    // and cached responses. This data is never sent to another backend. Empty for the game's own local backend.
    std::filesystem::path folder;

    // The session cookie, exactly as the backend's last "Set-Cookie" header gave it.
    std::string cookie;

    // Identifies the device, and is the key for signatures. Must never be logged.
    std::string deviceToken;

    // Translates error messages that don't come from the backend. If null, the untranslated terms are shown.
    const Terms* terms = nullptr;

    static ServerContext& Instance();

    // Switches to the server at this address, which a player may have typed or copied.
    void Join(std::string_view address);

    // Switches to a new address to which the current server has redirected a request. Returns false, and changes
    // nothing, unless the new address uses HTTPS and names the same host and port.
    bool MoveTo(std::string_view address);

    // Completes an address from the configuration: a path that begins with "/" is on the backend. Other addresses, and
    // an empty one, are returned unchanged.
    std::string AddressOf(std::string_view place) const;

    std::filesystem::path FileOf(std::string_view name) const;

    std::string Localized(std::string_view term) const;

    bool HasCookie() const { return !cookie.empty(); }
    void ClearCookie() { cookie.clear(); }
};

} // namespace warren
