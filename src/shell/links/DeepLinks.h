#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Task.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

class App;

// Opens links that lead into the game: "warren://play/TOKEN?server=ADDRESS" and similar, and web pages of servers that
// mean the same.
class DeepLinks {
public:
    explicit DeepLinks(App& app) : _app(app) {}

    using Failure = std::optional<RequestFailureInfo>; // empty if it succeeded

    // Called for each link from outside. Follows the link immediately, or after the login.
    void OnDeepLinkActivated(const std::string& uri);

    // The last link that hasn't been followed yet.
    std::string lastDeepLinkReceived;

    // Follows a link. Before the login, only stores it, which counts as success.
    Task<Failure> HandleDeepLinkURI(std::string uri);

    // Redeems the code, and shows the player what it contained.
    Task<Failure> RedeemGiftCode(std::string giftCode);

    // Returns true if the level opens. Otherwise the player has been told why not.
    Task<bool> PlaySharedLevel(std::string sharingToken, std::string filter = {});

    // Shows the player why a link can't be followed.
    void OnDeepLinkFailure(const RequestFailureInfo& failure);

    // Converts "https://HOST/l/TOKEN" to "warren://play/TOKEN". Adds the server's address, unless the game has joined
    // that server. Returns other links unchanged.
    static std::string ConvertWebLinkToDeepLink(std::string_view link);

    // The server that the link belongs to; empty if the link works on any server.
    static std::string ServerOf(std::string_view link);

private:
    Task<bool> Follow(std::string uri);
    Task<Failure> HandleDeepLinkSubPath(std::string place, std::string argument);

    App& _app;
};

} // namespace warren
