#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace warren {

class Terms;

// What every request to the backend carries. One for the whole program, used on the main thread.
class ServerContext {
public:
    // Paths, which begin with "/", are appended to it as they are.
    std::string url = "http://127.0.0.1:8080";

    // Where all lies that belongs to this backend, below the data folder: who the player is there, and what it has
    // answered. None of it ever reaches another one. Empty for the player's own.
    std::filesystem::path folder;

    // The session, exactly as the backend's last "Set-Cookie" gave it.
    std::string cookie;

    // Names the device and keys the signatures. Must never be logged.
    std::string deviceToken;

    // For the messages of failures that the backend has no words for. Without it they are the bare terms.
    const Terms* terms = nullptr;

    static ServerContext& Instance();

    // Another backend than the player's own, by its address as people copy it.
    void Join(std::string_view address);

    // To a safer address of the same backend, as it says itself. False for any other, of which nothing here is known.
    bool MoveTo(std::string_view address);

    // Of a place that a configuration names: one that begins with "/" is the backend's own. Empty when it names none.
    std::string AddressOf(std::string_view place) const;

    std::filesystem::path FileOf(std::string_view name) const;

    std::string Localized(std::string_view term) const;

    bool HasCookie() const { return !cookie.empty(); }
    void ClearCookie() { cookie.clear(); }
};

} // namespace warren
