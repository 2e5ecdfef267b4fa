#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Task.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

class App;

// Links that lead into the game: "warren://play/TOKEN?server=ADDRESS" and its like, and the pages of servers that stand
// for them.
class DeepLinks {
public:
    explicit DeepLinks(App& app) : _app(app) {}

    using Failure = std::optional<RequestFailureInfo>; // none for a success

    // Whatever opened it: followed at once, or after the login.
    void OnDeepLinkActivated(const std::string& uri);

    // The last one that came and hasn't led anywhere yet.
    std::string lastDeepLinkReceived;

    // Waits for the login when there is none, which counts as a success.
    Task<Failure> HandleDeepLinkURI(std::string uri);

    // Gives what the code is good for, and says what it was.
    Task<Failure> RedeemGiftCode(std::string giftCode);

    // True when the player is on his way to the level; otherwise he has been told why not.
    Task<bool> PlaySharedLevel(std::string sharingToken, std::string filter = {});

    // Tells the player why a link leads nowhere.
    void OnDeepLinkFailure(const RequestFailureInfo& failure);

    // "https://HOST/l/TOKEN" is "warren://play/TOKEN", with the server unless it is the one that is joined; what is no
    // page of the game stays as it is.
    static std::string ConvertWebLinkToDeepLink(std::string_view link);

    // The address of the one that the link means; empty when it means any.
    static std::string ServerOf(std::string_view link);

private:
    Task<bool> Follow(std::string uri);
    Task<Failure> HandleDeepLinkSubPath(std::string place, std::string argument);

    App& _app;
};

} // namespace warren
